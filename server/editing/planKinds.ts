/*
 * Covers editing of splice plans, single splices and EVS proposals. A plan's note is metadata,
 * while its technical corrections are requests: start a new revision, or recheck the correction
 * that waits in it. Splices and proposals have technical fields only. The recheck goes through
 * placeKinds, because a pending correction concerns a place and not the plan itself.
 */
import { z } from 'zod';
import { note, Version } from '../../src/core/contracts/fields.ts';
import { AssignmentInput, changeAssignment } from '../changes/changeAssignment.ts';
import { ProposalCorrectionInput, settleProposal } from '../changes/settleProposal.ts';
import { writeFields } from '../changes/writeFields.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import { findAssignment } from '../records/findPlan.ts';
import type { PendingCorrectionRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { planOwner } from '../views/planRef.ts';
import { pickFields } from './compareRecords.ts';
import { defineKind } from './EditKind.ts';
import { dependentsInPlans, nothingDepends } from './findDependents.ts';
import { placeKinds } from './placeKinds.ts';

const PlanNoteInput = z.strictObject({ version: Version, note });
/**
 * These requests carry a flag instead of field values, which is why the plan's technical `fields`
 * are empty. Both schemas are strict, so sending both flags at once is refused.
 */
const PlanCorrectionInput = z.union([
  z.strictObject({ version: Version, revision: z.literal(true) }),
  z.strictObject({ version: Version, recheckPending: z.literal(true) }),
]);

/** Edit kinds for splice plans, their splices, and the EVS positions that source documents suggest for tubes. */
export const planKinds = {
  SplicePlan: defineKind({
    find: ({ plans }, id) => plans.get(id),
    read: (plan) => {
      const { version, status, revision, note, pendingCorrection } = plan;
      // Null stays null. Otherwise only the values are passed on, without the object that they
      // belong to.
      const pendingChanges = pendingCorrection && {
        changes: pendingCorrection.changes,
        before: pendingCorrection.before,
      };
      return { version, status, revision, note, pendingChanges, ...planOwner(plan) };
    },
    metadata: {
      fields: ['note'],
      write: (_, plan, change, input) => {
        const { version, ...fields } = PlanNoteInput.parse(input);
        // The new version is held back until the status check has passed. Assigned earlier, it
        // would remain raised on a plan that refuses the edit.
        const next = nextVersion(plan.version, version);
        if (plan.status !== 'DRAFT') throw new Refusal(409, 'PLAN_IMMUTABLE');
        plan.version = next;
        writeFields(plan, change, fields);
      },
    },
    technical: {
      fields: [],
      findDependents: (project, plan) => dependentsInPlans(project, [plan]),
      findRevision: (_, plan, input) => {
        // A recheck needs no draft: undefined sends it on to `write` below.
        if (!('revision' in PlanCorrectionInput.parse(input))) return undefined;
        if (plan.status !== 'APPROVED') throw new Refusal(409, 'PLAN_NOT_ACTIVE');
        // Without a correction the draft is a plain new revision, and it is logged as such.
        return { plan, correction: null };
      },
      // Through writeCorrection, only a recheck arrives here, since a revision request has either
      // returned its plan or been refused.
      write: (project, plan, change, input) => {
        const { version } = PlanCorrectionInput.parse(input);
        plan.version = nextVersion(plan.version, version);
        plan.pendingCorrection = renewCorrection(project, plan);
        plan.updatedAt = change.at;
      },
    },
  }),

  SpliceAssignment: defineKind({
    find: findAssignment,
    // A splice has no version of its own in this row, so edits are checked against the plan's. In
    // a POP the row shows the place in the EVS, elsewhere the target tube.
    read: ({ plan, assignment }) => {
      const { sourceTubeId, targetTubeId, evsId, cassetteId, positionId, note } = assignment;
      const place = plan.ownerKind === 'Pop' ? { evsId, cassetteId, positionId } : { targetTubeId };
      return { version: plan.version, planId: plan.id, ...planOwner(plan), sourceTubeId, ...place, note };
    },
    technical: {
      fields: ['sourceTubeId', 'targetTubeId', 'evsId', 'cassetteId', 'positionId', 'note'],
      // Compares by identity, so `assignment` must be the very object held in the plan's list.
      findDependents: (project, { plan, assignment }) =>
        dependentsInPlans(project, [plan], (splice) => splice === assignment),
      write: (project, { plan, assignment }, change, input) =>
        changeAssignment(project, plan, assignment, change, AssignmentInput.parse(input)),
    },
  }),

  SpliceProposal: defineKind({
    // Only EVS proposals can be edited. The tubes of other proposals can only be changed when accepting them.
    find: ({ proposals }, id) => {
      const proposal = proposals.get(id);
      return proposal?.kind === 'EVS' ? proposal : undefined;
    },
    read: ({ version, planId, state, ...proposal }) => {
      const { sourceTubeId, evsNumber, cassetteNumber, positionCode } = proposal;
      return { version, planId, state, sourceTubeId, evsNumber, cassetteNumber, positionCode };
    },
    technical: {
      fields: ['sourceTubeId', 'evsNumber', 'cassetteNumber', 'positionCode'],
      // A proposal affects no splices or cables. Its plan is left out if the project doesn't have
      // it.
      findDependents: ({ plans }, { planId }) => ({
        ...nothingDepends,
        plans: [plans.get(planId)].filter((plan) => plan !== undefined),
      }),
      write: (project, proposal, change, input) =>
        settleProposal(project, proposal, change, ProposalCorrectionInput.parse(input)),
    },
  }),
};

/**
 * Rechecks a correction that waits for its draft's approval: the object may have changed since, or the correction
 * may have become impossible.
 */
function renewCorrection(project: ProjectRecord, { pendingCorrection }: PlanRecord): PendingCorrectionRecord {
  // A recheck is invalid when no correction is waiting.
  if (pendingCorrection === null) throw new Refusal(400, 'VALIDATION_ERROR');
  const { kind, objectId, changes } = pendingCorrection;
  const { read, technical, findRevision } = found(placeKinds[kind](project, objectId));
  const row = read();
  // Called only for its checks, such as checkMove or checkEvsNumber, which throw if the correction
  // has become impossible. The result is dropped because the draft already exists.
  findRevision({ ...pickFields(row, technical.fields), ...changes, version: row.version });
  // The requested values stay and the old ones are refreshed. If a move from A to B is waiting and
  // the Muffe is now in C, `before` becomes C.
  return { ...pendingCorrection, before: pickFields(row, Object.keys(changes)) };
}
