import type { PlanRecord, ReserveRecord } from '../records/plans.ts';

/** The tubes and positions that nothing else in a plan can have. None may stand here twice. */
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

/** The reserves that somebody has decided on. */
export function listDecided({ reserves }: Pick<PlanRecord, 'reserves'>): ReserveRecord[] {
  return reserves.filter(({ isStandIn }) => !isStandIn);
}
