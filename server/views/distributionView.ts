/*
 * Sorts the tubes of one cable into four states, seen from one plan owner. The owner's active plan
 * is turned into two sets of tube ids, and stateOf looks up each tube of the cable in them.
 * Without an active plan both sets are empty, so the tubes of a connected cable come out as
 * UNASSIGNED.
 */
import type { CableDistribution } from '../../src/core/contracts/networkPlanning.ts';
import { listTaken } from '../plans/listTaken.ts';
import { found } from '../Refusal.ts';
import { findActivePlan } from '../records/findPlan.ts';
import type { CableRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { reachedPoints } from '../records/reachedPoints.ts';
import { listObjects } from './listObjects.ts';

/** How the approved plan of a closure or POP uses the tubes of a cable. */
export function distributionView(
  project: ProjectRecord,
  ownerId: string,
  cable: CableRecord,
): CableDistribution {
  const plan = findActivePlan(project, ownerId);
  const taken = new Set(plan && listTaken(plan));
  const reserved = new Set(plan?.reserves.map(({ tubeId }) => tubeId));
  const connected = cable.ends.some(({ point }) => point.id === ownerId);
  // The order of the checks is the precedence: a cable that doesn't end at the owner has no tube
  // state at all, and a reserve wins over a splice.
  const stateOf = (tubeId: string) => {
    if (!connected) return 'NOT_APPLICABLE';
    if (reserved.has(tubeId)) return 'RESERVE';
    return taken.has(tubeId) ? 'SPLICE' : 'UNASSIGNED';
  };
  // The listing covers only project.cables, so a cable from cablesOutside has no entry here.
  const { label } = found(listObjects(project, 'CableConnection').find(({ id }) => id === cable.id));
  return {
    cable: { label, ...reachedPoints(cable) },
    plan: plan ? { status: plan.status } : null,
    connected,
    // Without a known construction, the ends of a cable are only documented, not confirmed.
    topologyConfirmed: cable.rezizCount !== null,
    groups: cable.tubeIds.map((tubeId) => {
      const { id, number, rezizCount } = found(project.tubes.get(tubeId));
      return { id, number, rezizCount, state: stateOf(id) };
    }),
  };
}
