/*
 * Builds and checks a batch of splices inside one edit of a draft, then appends them together. The
 * set `taken` starts with what the draft already uses and grows with each splice, so a later place
 * in the batch is checked against the earlier ones too.
 */
import type { Change } from '../Change.ts';
import { checkSplice } from '../plans/checkSplice.ts';
import { listTaken } from '../plans/listTaken.ts';
import { networkFor } from '../plans/networkFor.ts';
import { Refusal } from '../Refusal.ts';
import { findKvzBehind } from '../records/findKvzBehind.ts';
import type { AssignmentRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { createSplice } from './createSplice.ts';
import { editDraft } from './editDraft.ts';
import { logActivity } from './logActivity.ts';

interface SpliceBatch {
  readonly version: number;
  /** Makes each splice wait until the KVz behind it is ready. */
  readonly deriveDependencies?: boolean | undefined;
  readonly places: readonly Parameters<typeof createSplice>[1][];
}

/** Adds splices to a draft, either all of them or none. */
export function addSplices(
  project: ProjectRecord,
  plan: PlanRecord,
  change: Change,
  { version, deriveDependencies = false, places }: SpliceBatch,
): void {
  editDraft(plan, change, version, () => {
    const taken = new Set(listTaken(plan));
    const network = networkFor(project, plan);
    const splices = places.map((place): AssignmentRecord => {
      const splice = createSplice(change, place);
      checkSplice(project, plan, taken, splice);
      if (taken.has(splice.positionId ?? '')) throw new Refusal(409, 'EVS_POSITION_OCCUPIED');
      // Wrapping the splice as a small plan applies the same rule for what counts as taken as for
      // the whole draft. If two places name the same position, the second one is refused.
      for (const id of listTaken({ assignments: [splice], reserves: [] })) taken.add(id);
      splice.requiresKvzReady = deriveDependencies && findKvzBehind(network, plan, splice) !== undefined;
      return splice;
    });
    // A refusal in the loop above skips this line, so no part of the batch reaches the plan.
    plan.assignments.push(...splices);
    const action = plan.ownerKind === 'Pop' ? 'POP_ASSIGNMENTS_CREATED' : 'SPLICE_ASSIGNMENTS_CREATED';
    logActivity(project, change, action, plan.ownerKind, plan.ownerId, { count: splices.length });
  });
}
