import type { FieldValues } from '../../src/core/contracts/editing.ts';

/** The name of an object of any kind, from its fields. */
export function nameOf({ cableDesignation, designation, number, lineIdentifier }: FieldValues): string {
  return String(cableDesignation ?? designation ?? number ?? lineIdentifier ?? '');
}
