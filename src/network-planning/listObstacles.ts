import type { MuffeWorkspace } from '../core/contracts/networkPlanning.ts';
import { isPlanEditable } from './isPlanEditable.ts';

/** The codes of what keeps a saved draft from its approval though every tube has its place. */
export function listObstacles({
  plan,
  validation,
}: Pick<MuffeWorkspace, 'plan' | 'validation'>): readonly string[] {
  const errors = plan && isPlanEditable(plan) && validation && !validation.valid ? validation.errors : [];
  return errors.includes('UNALLOCATED_TUBES') ? [] : errors;
}
