import { z } from 'zod';
import { anyCode, listOrEmpty, partOrEmpty } from './answerFields.ts';
import { PositionCode } from './enumerations.ts';
import { listOf, reason, trimmedText, uuid, Version } from './fields.ts';
import { HistoryEntry } from './history.ts';

/** Values of a record by field name. */
export const FieldValues = z.record(z.string(), z.unknown());
export type FieldValues = z.infer<typeof FieldValues>;

/** A value that can be chosen for a field, or the label of a record id. */
export const FieldChoice = z.object({ id: z.string(), label: z.string(), parentId: z.string().optional() });
export type FieldChoice = z.infer<typeof FieldChoice>;

/** A correction that takes effect once the draft revision that contains it is approved. */
export const PendingChanges = z.object({ changes: FieldValues, before: FieldValues });
export type PendingChanges = z.infer<typeof PendingChanges>;

/** Fields that the edit dialog reads from a record, besides those listed in `ObjectEditInfo.fields`. */
export const EditedRow = z.looseObject({
  version: Version.default(0),
  status: z.string().nullish(),
  description: z.string().nullish(),
  note: z.string().nullish(),
  popId: uuid.nullish(),
  muffeId: uuid.nullish(),
  planId: uuid.nullish(),
  /** Values from the source documents that users have corrected since. */
  original: FieldValues.nullish(),
  pendingChanges: PendingChanges.nullish(),
});
export type EditedRow = z.infer<typeof EditedRow>;

/** Everything that the edit dialog needs to know about an object of any kind. */
export const ObjectEditInfo = z.object({
  row: EditedRow,
  /** Names of the fields that can be changed without a preview, in display order. */
  fields: z.array(z.string()),
  /** By field name. Also contains labels for all record ids in `row`, in its pending changes and in `history`. */
  choices: z.record(z.string(), z.array(FieldChoice)),
  canEdit: z.boolean(),
  /** Null unless a user has corrected values from the source documents. */
  manual: z.object({ original: FieldValues }).nullable(),
  /** Newest first. */
  history: z.array(HistoryEntry),
});
export type ObjectEditInfo = z.infer<typeof ObjectEditInfo>;

export const ObjectEditInput = z
  .strictObject({
    version: Version,
    changes: FieldValues,
    sourceCorrection: z.boolean(),
    reason: reason.optional(),
  })
  .refine(({ sourceCorrection, reason }) => !sourceCorrection || reason !== undefined);
export type ObjectEditInput = z.infer<typeof ObjectEditInput>;

export const TechnicalPreviewInput = z.strictObject({
  version: Version,
  changes: FieldValues,
  reason,
  sourceCorrection: z.boolean(),
});
export type TechnicalPreviewInput = z.infer<typeof TechnicalPreviewInput>;

/** Repeats the previewed input, with the token of the preview. */
export const TechnicalApplyInput = TechnicalPreviewInput.extend({
  token: z.string(),
  confirmed: z.literal(true),
});
export type TechnicalApplyInput = z.infer<typeof TechnicalApplyInput>;

/** Effects of a technical change, shown before anything is saved. */
export const TechnicalPreview = z.object({
  before: FieldValues,
  after: FieldValues,
  changes: partOrEmpty({ pendingBefore: FieldValues.optional() }),
  dependencies: z.object({
    /** Amount of completed work that the change affects. */
    completed: z.number(),
    bindings: z.array(z.unknown()),
    cables: z.array(
      z.object({
        id: uuid,
        cableDesignation: z.string().nullable(),
        lineIdentifier: z.string(),
        rezizCount: z.number().nullable(),
      }),
    ),
    performedMontage: z.number(),
    plans: z.array(z.object({ id: uuid, revision: z.number(), status: z.string() })),
  }),
  /** Whether the change only takes effect once a new draft revision is approved. */
  requiresRevision: z.boolean(),
  /** Codes of the reasons that prevent the change. */
  blockers: z.array(z.string()),
  token: z.string(),
});
export type TechnicalPreview = z.infer<typeof TechnicalPreview>;

/** `revisionId` is the draft revision that the write has created, if any. */
export const EditResult = z.object({
  revisionId: uuid.optional(),
  row: z.object({ popId: uuid.nullish(), muffeId: uuid.nullish() }).optional(),
});
export type EditResult = z.infer<typeof EditResult>;

export const ErrorReportInput = z.strictObject({
  field: trimmedText(0, 500),
  incorrect: trimmedText(0, 4000),
  suggested: trimmedText(0, 4000),
  comment: trimmedText(0, 4000),
});
export type ErrorReportInput = z.infer<typeof ErrorReportInput>;

/** Marks an error report as reviewed, from the history of an object. */
export const ReportReviewInput = z.strictObject({ version: Version, note: z.string() });
export type ReportReviewInput = z.infer<typeof ReportReviewInput>;

export const SPLICE_PROPOSAL_STATES = ['OPEN', 'RESOLVED', 'DISMISSED', 'SUPERSEDED'] as const;
export type SpliceProposalState = (typeof SPLICE_PROPOSAL_STATES)[number];

/** A splice onto an EVS position that the source documents suggest. Users accept or dismiss it. */
export const SpliceProposal = z.object({
  id: uuid,
  state: anyCode<SpliceProposalState>(),
  sourceLabel: z.string(),
  evsNumber: z.number(),
  /** Null if the documents name only the EVS. */
  cassetteNumber: z.number().nullable(),
  positionCode: PositionCode.nullable(),
  conflicts: listOrEmpty(z.string()),
});
export type SpliceProposal = z.infer<typeof SpliceProposal>;
export const SpliceProposalPage = listOf(SpliceProposal);

export const SpliceProposalInput = z.strictObject({
  /** Version of the plan. */
  version: Version,
  sourceTubeId: uuid,
  evsNumber: z.int().min(1).max(1_000_000),
  cassetteNumber: z.int().min(1).max(3),
  positionCode: PositionCode,
  sourceKey: trimmedText(1, 500).optional(),
});
export type SpliceProposalInput = z.infer<typeof SpliceProposalInput>;
