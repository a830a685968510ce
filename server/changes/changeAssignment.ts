import { z } from 'zod';
import { note, uuid, Version } from '../../src/core/contracts/fields.ts';
import type { Change } from '../Change.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import { findPosition } from '../records/findPlan.ts';
import type { AssignmentRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

export const AssignmentInput = z.strictObject({
  version: Version,
  sourceTubeId: uuid,
  targetTubeId: uuid.nullable().default(null),
  evsId: uuid.nullable().default(null),
  cassetteId: uuid.nullable().default(null),
  positionId: uuid.nullable().default(null),
  note,
  delete: z.boolean().default(false),
});
export type AssignmentInput = z.infer<typeof AssignmentInput>;

/** Moves one splice of a draft to other tubes or another position, or takes it out. */
export function changeAssignment(
  project: ProjectRecord,
  plan: PlanRecord,
  assignment: AssignmentRecord,
  change: Change,
  { version, delete: isRemoved, ...fields }: AssignmentInput,
): void {
  const next = nextVersion(plan.version, version);
  if (plan.status !== 'DRAFT') throw new Refusal(409, 'CREATE_PLAN_REVISION');
  const others = plan.assignments.filter((splice) => splice !== assignment);
  const changed = { ...assignment, ...fields };
  if (!isRemoved) checkSplice(project, plan, others, changed);
  plan.assignments = isRemoved
    ? others
    : plan.assignments.map((splice) => (splice === assignment ? changed : splice));
  plan.version = next;
  plan.updatedAt = change.at;
}

/** At a POP a splice may still lack its position, or a part of it. */
function checkSplice(
  project: ProjectRecord,
  plan: PlanRecord,
  others: readonly AssignmentRecord[],
  splice: AssignmentRecord,
): void {
  const { sourceTubeId, targetTubeId, evsId, cassetteId, positionId } = splice;
  const isPop = plan.ownerKind === 'Pop';
  const isIn = (tubeId: string | null, role: 'INCOMING' | 'OUTGOING') => {
    const cableId = project.tubes.get(tubeId ?? '')?.cableId;
    return plan.cables.some((planned) => planned.cableId === cableId && (isPop || planned.role === role));
  };
  const leadsOn = isPop ? targetTubeId === null : isIn(targetTubeId, 'OUTGOING');
  if (!isIn(sourceTubeId, 'INCOMING') || !leadsOn) throw new Refusal(409, 'INVALID_TUBE_MAPPING');

  const taken = new Set([
    ...others.flatMap((other) => [other.sourceTubeId, other.targetTubeId]),
    ...plan.reserves.map(({ tubeId }) => tubeId),
  ]);
  if (taken.has(sourceTubeId) || (targetTubeId !== null && taken.has(targetTubeId))) {
    throw new Refusal(409, 'TUBE_ALREADY_ALLOCATED');
  }

  const { evs, cassette, position } = findPosition(project, splice);
  const isPlaceKnown =
    (evsId === null || (isPop && evs?.popId === plan.ownerId)) &&
    (cassetteId === null || cassette !== undefined) &&
    (positionId === null || position !== undefined);
  if (!isPlaceKnown) throw new Refusal(409, 'INVALID_EVS_POSITION');
  if (positionId !== null && others.some((other) => other.positionId === positionId)) {
    throw new Refusal(409, 'EVS_POSITION_OR_TUBE_OCCUPIED');
  }
}
