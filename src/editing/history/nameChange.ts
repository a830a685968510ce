import {
  ConstructionStatus,
  KvzChecklistCode,
  KvzIssueCode,
  MuffeChecklistCode,
  ProjectStatus,
} from '../../core/contracts/enumerations.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { translate, translateFirst } from '../../translations/translate.ts';

/** What a member of a change is called; nothing for one that no text names. */
export function nameChangedField(name: string): string | undefined {
  const places = ['auditFields', 'documents.fields', 'topology.fields', 'reference.fields'];
  return translateFirst(places.map((place) => `${place}.${name}`));
}

/** Where the texts of a field's codes stand. */
const codeTexts: Readonly<Record<string, readonly string[]>> = {
  action: ['auditCodes.decisions', 'importApplication.actions'],
  allocationKind: ['recognition.allocations'],
  color: ['reziz.colors'],
  endAType: ['reziz.object'],
  endBType: ['reziz.object'],
  field: ['editing.fields'],
  itemCode: ['network.checklist'],
  kind: ['auditCodes.proposals'],
  ownerType: ['reziz.object'],
  proposedAction: ['documents.actions'],
  recordedColor: ['reziz.colors'],
  role: ['reziz.roles'],
  state: ['planning.status', 'stage322.reportStatus'],
  status: ['stage322.reportStatus', 'documents.statuses', 'documents.entryStatuses', 'reziz.planStatuses'],
};

/** A code by its text, and anything else as it is, but for record ids. */
export function nameChangedValue(text: string, field: string): string {
  // A cable that nobody has given one gets an id in its place.
  if (field === 'lineIdentifier') return cleanLabel(text, translate('notSpecified'));
  const muffeItem = MuffeChecklistCode.safeParse(text);
  if (field === 'code' && muffeItem.success) return translate(`network.checklist.${muffeItem.data}`);
  const kvzItem = KvzChecklistCode.safeParse(text);
  if (kvzItem.success) return translate(`checklist.${kvzItem.data}`);
  const status = ConstructionStatus.or(ProjectStatus).safeParse(text);
  if (status.success) return translate(`statuses.${status.data}`);
  const issue = KvzIssueCode.safeParse(text);
  if (issue.success) return translate(`issueCodes.${issue.data}`);
  const places = codeTexts[field] ?? [];
  return translateFirst(places.map((place) => `${place}.${text}`)) ?? shortenUuid(text).primary;
}
