import type { SplicePlanStatus } from '../core/contracts/enumerations.ts';

interface Plan {
  readonly status: SplicePlanStatus;
  readonly replacesPlanId?: string | null | undefined;
  readonly technicalChangeId?: string | null | undefined;
}

/**
 * Whether the guided screens can edit or create the plan. Approved plans, drafts that replace a plan, and drafts of
 * a technical change need the advanced tools.
 */
export function isPlanEditable(plan: Plan | null): boolean {
  return !plan || (plan.status === 'DRAFT' && !plan.replacesPlanId && !plan.technicalChangeId);
}
