import type { PlanRecord } from '../records/plans.ts';

/** The tubes and positions that a plan uses. None may stand here twice. */
export function listTaken({ assignments, reserves }: Pick<PlanRecord, 'assignments' | 'reserves'>): string[] {
  return [
    ...assignments.flatMap(({ sourceTubeId, targetTubeId, positionId }) => [
      sourceTubeId,
      targetTubeId,
      positionId,
    ]),
    ...reserves.map(({ tubeId }) => tubeId),
  ].filter((id) => id !== null);
}
