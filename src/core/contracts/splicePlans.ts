import { z } from 'zod';
import { anyCode } from './answerFields.ts';
import { CableConnection, CableTube } from './cables.ts';
import {
  type CompletionSource,
  type PlanCableRole,
  PositionCode,
  type SplicePlanStatus,
} from './enumerations.ts';
import { hasChange, note, pageOf, reason, text, trimmedText, UserRef, uuid, Version } from './fields.ts';
import { Evs, PopCableSummary } from './pops.ts';

/** The fields that the plans of closures and POPs share. */
const planFields = {
  id: uuid,
  projectId: uuid,
  revision: z.number(),
  status: anyCode<SplicePlanStatus>(),
  /** Whether a user has reviewed all cables and the distribution of their tubes. */
  distributionConfirmed: z.boolean(),
  note: z.string().nullable(),
  /** Whether this is the active plan: the approved one that crews work by. */
  active: z.boolean(),
  required: z.number(),
  completed: z.number(),
  technicalChangeId: uuid.nullable().optional(),
  topologyFresh: z.boolean().optional(),
  planComplete: z.boolean().optional(),
  executionComplete: z.boolean().optional(),
};

export const MuffePlanCable = z.object({
  connectionId: uuid,
  role: anyCode<PlanCableRole>(),
  cable: CableConnection,
  assigned: z.number(),
  reserved: z.number(),
  unallocated: z.number(),
});
export type MuffePlanCable = z.infer<typeof MuffePlanCable>;

/** The splice plan of a closure: tubes of incoming cables are spliced onto tubes of outgoing ones. */
export const MuffeSplicePlan = z.object({
  ...planFields,
  muffeId: uuid,
  version: Version,
  replacesPlanId: uuid.nullable(),
  approvedAt: z.string().nullable(),
  cables: z.array(MuffePlanCable),
});
export type MuffeSplicePlan = z.infer<typeof MuffeSplicePlan>;

/** The splice plan of a POP: tubes of trunk cables are spliced onto positions of EVS cassettes. */
export const PopSplicePlan = z.object({
  ...planFields,
  popId: uuid,
  version: z.number(),
  replacesPlanId: uuid.nullable().optional(),
  cables: z.array(PopCableSummary),
});
export type PopSplicePlan = z.infer<typeof PopSplicePlan>;

/** The completed splice of an earlier revision, from which the completion was carried over. */
export const CarrySource = z.object({
  assignmentId: uuid,
  planId: uuid,
  revision: z.number(),
  popId: uuid.nullable(),
  muffeId: uuid.nullable(),
  completedAt: z.string().nullable(),
  completedBy: UserRef.nullable(),
});
export type CarrySource = z.infer<typeof CarrySource>;

export const SpliceProgress = z.object({
  completed: z.boolean(),
  version: Version,
  completionSource: anyCode<CompletionSource>().default('WORKER'),
  carrySource: CarrySource.nullable().optional(),
  carriedFromId: z.string().nullable().optional(),
  carryConfirmedAt: z.string().nullable().optional(),
  carryReason: z.string().nullable().optional(),
  completedAt: z.string().nullable(),
  updatedAt: z.string(),
  updatedBy: UserRef.nullable(),
});
export type SpliceProgress = z.infer<typeof SpliceProgress>;

export const MuffeSpliceAssignment = z.object({
  id: uuid,
  planId: uuid,
  muffeId: uuid,
  note: z.string().nullable(),
  source: CableTube,
  target: CableTube,
  progress: SpliceProgress,
  requiresKvzReady: z.boolean().default(false),
});
export type MuffeSpliceAssignment = z.infer<typeof MuffeSpliceAssignment>;

const numbered = z.object({ id: uuid, number: z.number() });

export const PopSpliceAssignment = z.object({
  id: uuid,
  planId: uuid,
  popId: uuid,
  sourceTubeId: uuid,
  evsId: uuid.nullable(),
  cassetteId: uuid.nullable(),
  positionId: uuid.nullable(),
  note: z.string().nullable(),
  /** Whether the EVS position is still undecided. */
  needsClarification: z.boolean(),
  rezizFrom: z.number().nullable(),
  rezizTo: z.number().nullable(),
  sourceTube: numbered.extend({ connectionId: uuid, rezizCount: z.number() }),
  cable: z.object({
    id: uuid,
    cableDesignation: z.string().nullable(),
    lineIdentifier: z.string(),
    rezizCount: z.number().nullable(),
  }),
  evs: numbered.nullable(),
  cassette: numbered.nullable(),
  position: z.object({ id: uuid, code: PositionCode }).nullable(),
  progress: SpliceProgress.extend({ version: z.number() }),
  /** The document that the splice was read from. */
  source: z
    .object({
      sourceDocumentId: uuid.nullable(),
      sourcePage: z.number().nullable(),
      sourceReference: z.string().nullable(),
      projectRevisionId: uuid.nullable(),
    })
    .nullable(),
  requiresKvzReady: z.boolean().default(false),
});
export type PopSpliceAssignment = z.infer<typeof PopSpliceAssignment>;

const planVersion = { planVersion: z.number() };
export const MuffeSpliceAssignmentPage = pageOf(MuffeSpliceAssignment).extend(planVersion);
export type MuffeSpliceAssignmentPage = z.infer<typeof MuffeSpliceAssignmentPage>;
export const PopSpliceAssignmentPage = pageOf(PopSpliceAssignment).extend(planVersion);
export type PopSpliceAssignmentPage = z.infer<typeof PopSpliceAssignmentPage>;

const EvsPosition = z.object({
  id: uuid,
  code: PositionCode,
  rezizFrom: z.number(),
  rezizTo: z.number(),
  assignment: PopSpliceAssignment.nullable(),
});

export const EvsDetail = Evs.extend({
  cassettes: z.array(numbered.extend({ positions: z.array(EvsPosition) })),
  needsClarification: z.array(PopSpliceAssignment),
});
export type EvsDetail = z.infer<typeof EvsDetail>;

/** The issues that prevent the approval of a draft, and the effects of an approval on completed work. */
export const PlanValidation = z.object({
  valid: z.boolean(),
  /** Codes whose texts are in the translations. */
  errors: z.array(z.string()),
  unallocated: z.number(),
  required: z.number(),
  completedResetCount: z.number(),
  changedCompletedCount: z.number(),
  unchangedCompletedCount: z.number(),
  comparison: z
    .object({
      oldPlanId: uuid.nullable(),
      unchanged: z.number(),
      changed: z.number(),
      removed: z.number(),
      added: z.number(),
      completedBefore: z.number(),
      unchangedCompleted: z.number(),
      changedCompleted: z.number(),
      identityKnown: z.boolean(),
    })
    .optional(),
  replacement: z.boolean(),
  /** Must be sent with the approval, so that users can't approve a state that they haven't seen. */
  validationToken: z.string(),
});
export type PlanValidation = z.infer<typeof PlanValidation>;

export const SplicePlanCreateInput = z.strictObject({ note: note.default(null) });
export type SplicePlanCreateInput = z.infer<typeof SplicePlanCreateInput>;

export const SplicePlanUpdateInput = z
  .strictObject({
    version: Version,
    note: note.optional(),
    distributionConfirmed: z.boolean().optional(),
  })
  .refine(hasChange, 'No changes');
export type SplicePlanUpdateInput = z.infer<typeof SplicePlanUpdateInput>;

export const TubePairInput = z.strictObject({
  sourceTubeId: uuid,
  targetTubeId: uuid,
  note: note.default(null),
});
export type TubePairInput = z.infer<typeof TubePairInput>;

export const AssignmentBatchInput = z.strictObject({
  version: Version,
  pairs: z.array(TubePairInput).min(1).max(100),
  deriveDependencies: z.boolean().optional(),
});
export type AssignmentBatchInput = z.infer<typeof AssignmentBatchInput>;

export const ReserveInput = z.strictObject({
  version: Version,
  tubeIds: z.array(uuid).min(1).max(256),
  note: note.default(null),
});
export type ReserveInput = z.infer<typeof ReserveInput>;

export const PlanApprovalInput = z.strictObject({
  version: Version,
  validationToken: text(64, 64),
  /** Whether the user agrees that this revision replaces the approved plan. */
  confirmReplacement: z.boolean().default(false),
  /** Whether the user has seen which completed work the approval resets. */
  acknowledgeCompletedChanges: z.boolean().default(false),
  /** Whether completed splices that the revision doesn't change stay completed. */
  carryUnchanged: z.boolean().default(false),
  carryReason: reason.optional(),
});
export type PlanApprovalInput = z.infer<typeof PlanApprovalInput>;

export const SpliceProgressInput = z.strictObject({
  completed: z.boolean(),
  version: Version,
  comment: trimmedText(1, 4000).optional(),
});
export type SpliceProgressInput = z.infer<typeof SpliceProgressInput>;
