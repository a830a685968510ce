import { translateFirst } from '../../translations/translate.ts';

/** Where the catalogues keep the texts for the codes of each field. */
const codeTexts: Readonly<Record<string, readonly string[]>> = {
  action: ['auditCodes.decisions', 'importApplication.actions'],
  allocationKind: ['recognition.allocations'],
  color: ['reziz.colors'],
  endAType: ['reziz.object'],
  endBType: ['reziz.object'],
  field: ['editing.fields', 'auditFields'],
  itemCode: ['network.checklist'],
  kind: ['auditCodes.proposals'],
  ownerType: ['reziz.object'],
  proposedAction: ['documents.actions'],
  recordedColor: ['reziz.colors'],
  role: ['reziz.roles'],
  state: ['planning.status', 'stage322.reportStatus'],
  status: ['stage322.reportStatus', 'documents.statuses', 'documents.entryStatuses', 'reziz.planStatuses'],
};

/** Returns the text for a code in a field of a document or of the history; undefined if there is none. */
export function nameFieldCode(field: string, code: string): string | undefined {
  return translateFirst((codeTexts[field] ?? []).map((place) => `${place}.${code}`));
}
