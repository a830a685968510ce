import { z } from 'zod';
import { note, Version } from '../../src/core/contracts/fields.ts';
import { writeFields } from '../changes/writeFields.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import { findAssignment } from '../records/findPlan.ts';
import type { PlanRecord } from '../records/plans.ts';
import { defineKind } from './EditKind.ts';

const PlanNoteInput = z.strictObject({ version: Version, note });

/** Splice plans with their splices, and what the source documents suggest for them. */
export const planKinds = {
  SplicePlan: defineKind({
    find: ({ plans }, id) => plans.get(id),
    read: (plan) => {
      const { version, status, revision, note, pendingCorrection } = plan;
      const pendingChanges = pendingCorrection && {
        changes: pendingCorrection.changes,
        before: pendingCorrection.before,
      };
      return { version, status, revision, note, pendingChanges, ...ownerOf(plan) };
    },
    metadata: {
      fields: ['note'],
      write: (_, plan, change, input) => {
        const { version, ...fields } = PlanNoteInput.parse(input);
        const next = nextVersion(plan.version, version);
        if (plan.status !== 'DRAFT') throw new Refusal(409, 'PLAN_IMMUTABLE');
        plan.version = next;
        writeFields(plan, change, fields);
      },
    },
  }),

  SpliceAssignment: defineKind({
    find: findAssignment,
    read: ({ plan, assignment }) => {
      const { sourceTubeId, targetTubeId, evsId, cassetteId, positionId, note } = assignment;
      const place = plan.ownerKind === 'Pop' ? { evsId, cassetteId, positionId } : { targetTubeId };
      return { version: plan.version, planId: plan.id, ...ownerOf(plan), sourceTubeId, ...place, note };
    },
  }),

  SpliceProposal: defineKind({
    find: ({ proposals }, id) => proposals.get(id),
    read: ({ version, planId, state, ...proposal }) => {
      const { sourceTubeId, evsNumber, cassetteNumber, positionCode } = proposal;
      return { version, planId, state, sourceTubeId, evsNumber, cassetteNumber, positionCode };
    },
  }),
};

function ownerOf({ ownerKind, ownerId }: PlanRecord) {
  return ownerKind === 'Pop' ? { popId: ownerId } : { muffeId: ownerId };
}
