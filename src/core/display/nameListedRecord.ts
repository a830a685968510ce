import type { KnownCable } from './cableTwins.ts';
import { cleanLabel } from './cleanLabel.ts';
import { nameCableText } from './nameCableText.ts';

const cableKinds: readonly string[] = [
  'CableConnection',
  'CableContinuity',
  'CableEnd',
  'CableTube',
  'SpliceAssignment',
  'SpliceProposal',
  'SpliceReserve',
];

/** Whether the server names a record of this kind by its cable. */
export function isNamedByCable(kind: string): boolean {
  return cableKinds.includes(kind);
}

interface Listed {
  readonly kind: string;
  readonly label: string;
  readonly id?: string | undefined;
}

/** What the server calls a record, for people. `cables` are the project's, as far as they are known. */
export function nameListedRecord(
  { kind, label, id }: Listed,
  fallback: string,
  cables: readonly KnownCable[],
): string {
  if (!isNamedByCable(kind) || !label) return cleanLabel(label, fallback);
  return nameCableText(label, cables, kind === 'CableConnection' ? id : undefined);
}
