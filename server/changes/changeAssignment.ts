import { z } from 'zod';
import { note, uuid, Version } from '../../src/core/contracts/fields.ts';
import type { Change } from '../Change.ts';
import { listTaken } from '../plans/listTaken.ts';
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
  if (!isRemoved) {
    const taken = new Set(listTaken({ assignments: others, reserves: plan.reserves }));
    checkSplice(project, plan, taken, changed);
    if (taken.has(changed.positionId ?? '')) throw new Refusal(409, 'EVS_POSITION_OR_TUBE_OCCUPIED');
  }
  plan.assignments = isRemoved
    ? others
    : plan.assignments.map((splice) => (splice === assignment ? changed : splice));
  plan.version = next;
  plan.updatedAt = change.at;
}

/**
 * Refuses a splice that doesn't fit its plan. At a POP one may still lack its position, or a part of it; whether that is
 * free is for the caller to check.
 */
export function checkSplice(
  project: ProjectRecord,
  plan: PlanRecord,
  taken: ReadonlySet<string>,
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
  if (taken.has(sourceTubeId) || taken.has(targetTubeId ?? '')) {
    throw new Refusal(409, 'TUBE_ALREADY_ALLOCATED');
  }

  const { evs, cassette, position } = findPosition(project, splice);
  const isPlaceKnown =
    (evsId === null || (isPop && evs?.popId === plan.ownerId)) &&
    (cassetteId === null || cassette !== undefined) &&
    (positionId === null || position !== undefined);
  if (!isPlaceKnown) throw new Refusal(409, 'INVALID_EVS_POSITION');
}
