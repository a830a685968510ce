import type { KnownCable } from './cableTwins.ts';
import { cleanLabel } from './cleanLabel.ts';
import { nameCableText } from './nameCableText.ts';
import { isAboutReplacedCable } from './nameMentionedCable.ts';

const cableKinds: readonly string[] = [
  'CableConnection',
  'CableContinuity',
  'CableEnd',
  'CableTube',
  'SpliceAssignment',
  'SpliceProposal',
  'SpliceReserve',
];

/** Whether the server names records of this kind by their cable. */
export function isNamedByCable(kind: string): boolean {
  return cableKinds.includes(kind);
}

interface Listed {
  readonly kind: string;
  readonly label: string;
  readonly id?: string | undefined;
}

/**
 * Returns the display name of a record from one of the server's lists. `cables` are the known cables of the
 * project.
 */
export function nameListedRecord(
  { kind, label, id }: Listed,
  fallback: string,
  cables: readonly KnownCable[],
): string {
  if (!isNamedByCable(kind) || !label) return cleanLabel(label, fallback);
  return nameCableText(label, cables, kind === 'CableConnection' ? id : undefined);
}

/** Like `nameListedRecord`, for a record that is about the past: a cable that has been replaced since keeps its name. */
export function nameLoggedRecord(
  record: Required<Listed>,
  fallback: string,
  cables: readonly KnownCable[],
): string {
  return isAboutReplacedCable(record, cables)
    ? cleanLabel(record.label, fallback)
    : nameListedRecord(record, fallback, cables);
}
