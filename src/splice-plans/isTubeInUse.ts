import type { PlanningContext } from '../core/contracts/planning.ts';

interface Tube {
  readonly id: string;
}

/** The tubes of a splice: the tubes themselves or only their ids, depending on the answer that contains it. */
interface SplicedTubes {
  readonly source?: Tube | null;
  readonly target?: Tube | null;
  readonly sourceTubeId?: string | null;
  readonly targetTubeId?: string | null;
}

/** Whether the plan keeps a tube in reserve, or one of these splices uses it. */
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
