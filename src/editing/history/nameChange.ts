import {
  ConstructionStatus,
  KvzChecklistCode,
  KvzIssueCode,
  MuffeChecklistCode,
  ProjectStatus,
} from '../../core/contracts/enumerations.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameFieldCode } from '../../core/display/nameFieldCode.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { translate, translateFirst } from '../../translations/translate.ts';

/** Returns the name of a changed field; undefined if there is no text for it. */
export function nameChangedField(name: string): string | undefined {
  const places = ['auditFields', 'documents.fields', 'topology.fields', 'reference.fields'];
  return translateFirst(places.map((place) => `${place}.${name}`));
}

/** Returns the text for a code. Shortens record ids, and returns any other text unchanged. */
export function nameChangedValue(text: string, field: string): string {
  // If nobody has entered a line identifier, the cable has a random id instead.
  if (field === 'lineIdentifier') return cleanLabel(text, translate('notSpecified'));
  const muffeItem = MuffeChecklistCode.safeParse(text);
  if (field === 'code' && muffeItem.success) return translate(`network.checklist.${muffeItem.data}`);
  const kvzItem = KvzChecklistCode.safeParse(text);
  if (kvzItem.success) return translate(`checklist.${kvzItem.data}`);
  const status = ConstructionStatus.or(ProjectStatus).safeParse(text);
  if (status.success) return translate(`statuses.${status.data}`);
  const issue = KvzIssueCode.safeParse(text);
  if (issue.success) return translate(`issueCodes.${issue.data}`);
  return nameFieldCode(field, text) ?? shortenUuid(text).primary;
}
