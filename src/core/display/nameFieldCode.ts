import { translateFirst } from '../../translations/translate.ts';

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

/** What a code means in a field of a document or of the history; nothing for one that no text names. */
export function nameFieldCode(field: string, code: string): string | undefined {
  return translateFirst((codeTexts[field] ?? []).map((place) => `${place}.${code}`));
}
