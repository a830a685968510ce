import type { FieldValues } from '../../src/core/contracts/editing.ts';

/** What an object is called by, in the fields of any kind. */
export function nameOf({ cableDesignation, designation, number, lineIdentifier }: FieldValues): string {
  return String(cableDesignation ?? designation ?? number ?? lineIdentifier ?? '');
}
