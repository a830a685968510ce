import type { MuffeWorkspace } from '../core/contracts/networkPlanning.ts';

/** What replaces a plan or belongs to a technical change is edited and approved with the advanced tools. */
export function isPlanEditable(plan: MuffeWorkspace['plan']): boolean {
  return !plan || (plan.status === 'DRAFT' && !plan.replacesPlanId && !plan.technicalChangeId);
}
