import type { MuffeWorkspace } from '../core/contracts/networkPlanning.ts';
import { isPlanEditable } from './isPlanEditable.ts';

/**
 * Returns the codes of the errors that prevent the approval of a saved draft. Empty while tubes are unallocated,
 * since allocating them comes first.
 */
export function listObstacles({
  plan,
  validation,
}: Pick<MuffeWorkspace, 'plan' | 'validation'>): readonly string[] {
  const errors = plan && isPlanEditable(plan) && validation && !validation.valid ? validation.errors : [];
  return errors.includes('UNALLOCATED_TUBES') ? [] : errors;
}
