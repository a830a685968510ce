/*
 * Previews what happens if a cable gets new ends, without changing any record. The ends are
 * described from the input, while the affected objects are gathered from the given plans and the
 * project. The caller chooses the plans, so plans that aren't passed in don't show up in the
 * result.
 */
import type { TopologyInput } from '../../src/core/contracts/technicalChanges.ts';
import { found } from '../Refusal.ts';
import { splicesOf } from '../records/findPlan.ts';
import type { CableRecord } from '../records/network.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { toWorkPoint } from '../records/toWorkPoint.ts';
import type { Store } from '../Store.ts';
import { describePoint } from './describePoint.ts';
import { ductView } from './ductView.ts';
import { userRef } from './people.ts';
import { planRef } from './planRef.ts';

/** The new ends of a cable, and what the change affects: plans, completed splices, reserves and comments. */
export function topologyImpactView(
  store: Pick<Store, 'records'>,
  project: ProjectRecord,
  cable: CableRecord,
  { a, b }: TopologyInput,
  plans: readonly PlanRecord[],
) {
  const describeEnd = (point: TopologyInput['a']) => {
    // An end without a known duct still gets its label; only duct stays undefined.
    const duct = ductView(project, point.microductId)?.microduct;
    return {
      id: point.id,
      label: describePoint(project, toWorkPoint(point)).label,
      duct: duct && { identifier: duct.identifier, number: duct.number },
      microductId: point.microductId,
    };
  };
  // Plans also hold reserves for tubes of other cables, so these are filtered out.
  const reserves = plans
    .flatMap((plan) => plan.reserves)
    .filter(({ tubeId }) => cable.tubeIds.includes(tubeId));
  const directions = [...project.muffen.values()].flatMap(({ works }) =>
    works.filter(({ cableId }) => cableId === cable.id),
  );
  // Holds the ids of the cable's works at closures and of its splices in the given plans. Both
  // kinds go into one set because a comment can refer to either.
  const concerned = new Set(
    [...directions, ...plans.flatMap((plan) => splicesOf(plan, cable))].map(({ id }) => id),
  );
  // One match is enough, through the work or through the assignment. A comment that matches both
  // ways is still counted once.
  const comments = [...project.comments.values()].filter(
    ({ workId, assignmentId }) => concerned.has(workId ?? '') || concerned.has(assignmentId ?? ''),
  );
  return {
    a: describeEnd(a),
    b: describeEnd(b),
    plans: plans.map(planRef),
    completed: plans.flatMap((plan) => plan.assignments).filter(({ progress }) => progress.completed).length,
    reserves: reserves.map(({ id, tubeId, note }) => ({ id, tubeId, note })),
    comments: comments.length,
    commentDetails: comments.map(({ id, text, authorId }) => ({
      id,
      text,
      author: { name: found(userRef(store, authorId)).name },
    })),
  };
}
