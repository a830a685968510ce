import type { MuffeWorkspace } from '../core/contracts/networkPlanning.ts';
import { isPlanEditable } from './isPlanEditable.ts';

/** Whether the guided screens can approve the plan. */
export function canApprovePlan({ plan, validation }: Pick<MuffeWorkspace, 'plan' | 'validation'>): boolean {
  return plan !== null && isPlanEditable(plan) && validation?.valid === true;
}
