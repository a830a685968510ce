import type { PlanRevision } from '../core/contracts/planning.ts';

/** Whether the plan has been approved, even if another one has replaced it since. */
export function wasApproved({ status }: Pick<PlanRevision, 'status'>): boolean {
  return status === 'APPROVED' || status === 'SUPERSEDED';
}
