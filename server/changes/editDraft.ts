import type { Change } from '../Change.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { PlanRecord } from '../records/plans.ts';
import { dropStandIns } from './dropStandIns.ts';

/**
 * Runs a write on a draft. Every write increments the same version. `write` must refuse before it changes anything.
 */
export function editDraft(plan: PlanRecord, change: Change, version: number, write: () => void): void {
  if (plan.status !== 'DRAFT') throw new Refusal(409, 'PLAN_IMMUTABLE');
  const next = nextVersion(plan.version, version);
  write();
  dropStandIns(plan);
  plan.version = next;
  plan.updatedAt = change.at;
}
