import type { PlanValidation } from '../../src/core/contracts/splicePlans.ts';
import type { AssignmentRecord, PlanRecord } from '../records/plans.ts';

export type PlanComparison = NonNullable<PlanValidation['comparison']>;

/** Counts which splices of the approved plan stay, change or are removed when the draft replaces it. */
export function comparePlans(former: PlanRecord | undefined, draft: PlanRecord): PlanComparison {
  const before = former?.assignments ?? [];
  const kept = pairUnchanged(before, draft.assignments);
  const keptBefore = new Set(kept.values());
  const gone = before.filter((splice) => !keptBefore.has(splice));
  const fresh = draft.assignments.filter((splice) => !kept.has(splice));
  const goneSources = new Set(gone.map(({ sourceTubeId }) => sourceTubeId));
  const changed = fresh.filter(({ sourceTubeId }) => goneSources.has(sourceTubeId)).length;
  const unchangedCompleted = [...keptBefore].filter(isCompleted).length;
  const changedCompleted = gone.filter(isCompleted).length;
  return {
    oldPlanId: former?.id ?? null,
    unchanged: kept.size,
    changed,
    removed: gone.length - changed,
    added: fresh.length - changed,
    completedBefore: unchangedCompleted + changedCompleted,
    unchangedCompleted,
    changedCompleted,
    identityKnown: true,
  };
}

/** Maps each splice in `after` that has not changed to its counterpart in `before`. */
export function pairUnchanged(
  before: readonly AssignmentRecord[],
  after: readonly AssignmentRecord[],
): Map<AssignmentRecord, AssignmentRecord> {
  const splicesByPlace = new Map(before.map((splice) => [placeOfSplice(splice), splice]));
  return new Map(
    after.flatMap((splice) => {
      const same = splicesByPlace.get(placeOfSplice(splice));
      return same === undefined ? [] : [[splice, same]];
    }),
  );
}

/** Key of a splice: its two tubes in any order, or its tube and position. */
export function placeOfSplice({ sourceTubeId, targetTubeId, positionId }: AssignmentRecord): string {
  return [sourceTubeId, targetTubeId ?? positionId ?? ''].sort().join();
}

function isCompleted({ progress }: AssignmentRecord): boolean {
  return progress.completed;
}
