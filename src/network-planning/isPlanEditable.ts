import type { SplicePlanStatus } from '../core/contracts/enumerations.ts';

interface Plan {
  readonly status: SplicePlanStatus;
  readonly replacesPlanId?: string | null | undefined;
  readonly technicalChangeId?: string | null | undefined;
}

/** What replaces a plan or belongs to a technical change is edited and approved with the advanced tools. */
export function isPlanEditable(plan: Plan | null): boolean {
  return !plan || (plan.status === 'DRAFT' && !plan.replacesPlanId && !plan.technicalChangeId);
}
