import type { Change } from '../Change.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/** Ends an approved plan. The distribution of a draft that was to replace the plan must be confirmed again. */
export function supersedePlan(project: ProjectRecord, change: Change, plan: PlanRecord): void {
  plan.status = 'SUPERSEDED';
  plan.version += 1;
  plan.updatedAt = change.at;
  for (const draft of project.plans.values()) {
    if (draft.status !== 'DRAFT' || draft.replacesPlanId !== plan.id) continue;
    draft.distributionConfirmed = false;
    draft.version += 1;
    draft.updatedAt = change.at;
  }
}
