import type { MuffeWorkspace } from '../core/contracts/networkPlanning.ts';
import { isPlanEditable } from './isPlanEditable.ts';

/** Where the workspace tells, it decides, not what a save has answered: cables may have been added since. */
export function canApprovePlan({ plan, validation }: Pick<MuffeWorkspace, 'plan' | 'validation'>): boolean {
  return plan !== null && isPlanEditable(plan) && validation?.valid === true;
}
