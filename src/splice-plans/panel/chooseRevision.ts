import type { User } from '../../core/contracts/accounts.ts';
import type { PlanRevision } from '../../core/contracts/planning.ts';

/** The revision that somebody asked for, else the one in force, else the newest of the page. */
export function chooseRevision(
  askedId: string | undefined,
  revisions: readonly Pick<PlanRevision, 'id' | 'active'>[],
): string | undefined {
  return askedId ?? (revisions.find(({ active }) => active) ?? revisions[0])?.id;
}

interface Start {
  readonly role: User['role'];
  readonly page: number;
  /** Of the first page; none while it isn't known. */
  readonly revisions: readonly Pick<PlanRevision, 'status' | 'active'>[] | undefined;
}

/** A plan in force is replaced by a technical change, and there is one draft at a time. */
export function canStartPlan({ role, page, revisions }: Start): boolean {
  const isUnplanned = revisions?.every(({ status, active }) => !active && status !== 'DRAFT') ?? false;
  return role === 'ADMIN' && page === 1 && isUnplanned;
}
