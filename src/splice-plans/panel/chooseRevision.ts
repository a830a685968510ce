import type { User } from '../../core/contracts/accounts.ts';
import type { PlanRevision } from '../../core/contracts/planning.ts';
import { wasApproved } from '../wasApproved.ts';

/** Returns the requested revision, or else the active one, or else the newest one on the page. */
export function chooseRevision(
  askedId: string | undefined,
  revisions: readonly Pick<PlanRevision, 'id' | 'active'>[],
): string | undefined {
  return askedId ?? (revisions.find(({ active }) => active) ?? revisions[0])?.id;
}

interface Start {
  readonly role: User['role'];
  readonly page: number;
  /** The revisions on this page of the list; undefined until they have loaded. */
  readonly revisions: readonly Pick<PlanRevision, 'status' | 'active'>[] | undefined;
}

/**
 * Whether the user can start a new plan. There can only be one draft, and an active plan can only be replaced
 * through a technical change.
 */
export function canStartPlan({ role, page, revisions }: Start): boolean {
  const isUnplanned = revisions?.every((plan) => !plan.active && wasApproved(plan)) ?? false;
  return role === 'ADMIN' && page === 1 && isUnplanned;
}
