import type { PlanningContext } from '../core/contracts/planning.ts';

interface Tube {
  readonly id: string;
}

/** What a splice of either kind of plan tells of its tubes. */
interface SplicedTubes {
  readonly source?: Tube | null;
  readonly target?: Tube | null;
  readonly sourceTubeId?: string | null;
  readonly targetTubeId?: string | null;
}

/** Whether the plan holds a tube in reserve, or one of these splices takes it. */
export function isTubeInUse(
  { reserves }: Pick<PlanningContext, 'reserves'>,
  assignments: readonly SplicedTubes[],
  tubeId: string,
): boolean {
  return (
    reserves.some((reserve) => reserve.tubeId === tubeId) ||
    assignments.some(({ source, target, sourceTubeId, targetTubeId }) =>
      [source?.id, target?.id, sourceTubeId, targetTubeId].includes(tubeId),
    )
  );
}
