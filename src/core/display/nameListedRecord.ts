import { cleanLabel } from './cleanLabel.ts';
import { nameCableText } from './markCable.ts';

const cableKinds: readonly string[] = [
  'CableConnection',
  'CableContinuity',
  'CableEnd',
  'CableTube',
  'SpliceAssignment',
  'SpliceProposal',
  'SpliceReserve',
];

/** What the server calls a record of this kind, for people. */
export function nameListedRecord(kind: string, label: string, fallback: string): string {
  return cableKinds.includes(kind) && label ? nameCableText(label) : cleanLabel(label, fallback);
}
