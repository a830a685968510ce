import { Refusal } from '../Refusal.ts';
import { findPosition, type SplicePosition } from '../records/findPlan.ts';
import type { AssignmentRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

type SplicePlace = Pick<AssignmentRecord, 'sourceTubeId' | 'targetTubeId'> & SplicePosition;

/** Throws if a splice doesn't fit its plan. */
export function checkSplice(...place: Parameters<typeof findSpliceFault>): void {
  const fault = findSpliceFault(...place);
  if (fault !== undefined) throw new Refusal(409, fault);
}

/**
 * Returns the code of the reason why a splice doesn't fit its plan, if any. The position at a POP may still be
 * incomplete. Callers check themselves whether it is free.
 */
export function findSpliceFault(
  project: ProjectRecord,
  plan: PlanRecord,
  taken: ReadonlySet<string>,
  { sourceTubeId, targetTubeId, evsId = null, cassetteId = null, positionId = null }: SplicePlace,
): string | undefined {
  const isPop = plan.ownerKind === 'Pop';
  const source = project.tubes.get(sourceTubeId);
  const target = project.tubes.get(targetTubeId ?? '');
  const isIn = (cableId: string | undefined, role: 'INCOMING' | 'OUTGOING') =>
    plan.cables.some((planned) => planned.cableId === cableId && (isPop || planned.role === role));
  const leadsOn = isPop
    ? targetTubeId === null
    : isIn(target?.cableId, 'OUTGOING') && source?.rezizCount === target?.rezizCount;
  if (!isIn(source?.cableId, 'INCOMING') || !leadsOn) return 'INVALID_TUBE_MAPPING';
  if (taken.has(sourceTubeId) || taken.has(targetTubeId ?? '')) return 'TUBE_ALREADY_ALLOCATED';

  const { evs, cassette, position } = findPosition(project, { evsId, cassetteId, positionId });
  const isPlaceKnown =
    (evsId === null || (isPop && evs?.popId === plan.ownerId)) &&
    (cassetteId === null || cassette !== undefined) &&
    (positionId === null || position !== undefined);
  return isPlaceKnown ? undefined : 'INVALID_EVS_POSITION';
}
