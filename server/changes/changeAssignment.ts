/*
 * Changes or removes a single splice in a draft plan. The input is a full replacement rather than
 * a patch, and it is checked against the other splices and the reserves before the plan is
 * written. Splices have no version here, so the plan's version guards the change.
 */
import { z } from 'zod';
import { note, uuid, Version } from '../../src/core/contracts/fields.ts';
import type { Change } from '../Change.ts';
import { checkSplice } from '../plans/checkSplice.ts';
import { listTaken } from '../plans/listTaken.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { AssignmentRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { dropStandIns } from './dropStandIns.ts';

/**
 * Fields left out become null instead of keeping their value. A request without targetTubeId
 * therefore clears the target tube. Unknown keys are rejected.
 */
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

/** Moves one splice of a draft to other tubes or to another position, or removes it. */
export function changeAssignment(
  project: ProjectRecord,
  plan: PlanRecord,
  assignment: AssignmentRecord,
  change: Change,
  { version, delete: isRemoved, ...fields }: AssignmentInput,
): void {
  const next = nextVersion(plan.version, version);
  if (plan.status !== 'DRAFT') throw new Refusal(409, 'CREATE_PLAN_REVISION');
  // Leaves out the splice itself, as its own tubes and position would otherwise count as occupied
  // and it couldn't keep them.
  const others = plan.assignments.filter((splice) => splice !== assignment);
  const changed = { ...assignment, ...fields };
  if (!isRemoved) {
    const taken = new Set(listTaken({ assignments: others, reserves: plan.reserves }));
    checkSplice(project, plan, taken, changed);
    // The set from listTaken holds positions as well as tubes, so one lookup is enough here.
    if (taken.has(changed.positionId ?? '')) throw new Refusal(409, 'EVS_POSITION_OR_TUBE_OCCUPIED');
  }
  plan.assignments = isRemoved
    ? others
    : plan.assignments.map((splice) => (splice === assignment ? changed : splice));
  dropStandIns(plan);
  plan.version = next;
  plan.updatedAt = change.at;
}
