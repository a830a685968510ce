import type { PlanRecord, ReserveRecord } from '../records/plans.ts';

/** Ids of all tubes and positions that a plan uses, without stand-in reserves. In a valid plan, each is unique. */
export function listTaken(plan: Pick<PlanRecord, 'assignments' | 'reserves'>): string[] {
  return [
    ...plan.assignments.flatMap(({ sourceTubeId, targetTubeId, positionId }) => [
      sourceTubeId,
      targetTubeId,
      positionId,
    ]),
    ...listDecided(plan).map(({ tubeId }) => tubeId),
  ].filter((id) => id !== null);
}

/** The reserves that a user has decided on. */
export function listDecided({ reserves }: Pick<PlanRecord, 'reserves'>): ReserveRecord[] {
  return reserves.filter(({ isStandIn }) => !isStandIn);
}
