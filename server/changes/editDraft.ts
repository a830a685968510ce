import type { Change } from '../Change.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { PlanRecord } from '../records/plans.ts';
import { dropStandIns } from './dropStandIns.ts';

/** Whatever is written on a draft raises its one version. `write` refuses before it changes anything. */
export function editDraft(plan: PlanRecord, change: Change, version: number, write: () => void): void {
  if (plan.status !== 'DRAFT') throw new Refusal(409, 'PLAN_IMMUTABLE');
  const next = nextVersion(plan.version, version);
  write();
  dropStandIns(plan);
  plan.version = next;
  plan.updatedAt = change.at;
}
