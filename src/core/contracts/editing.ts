import { z } from 'zod';
import { listOrEmpty, partOrEmpty } from './answerFields.ts';
import { PositionCode } from './enumerations.ts';
import { listOf, trimmedText, uuid, Version } from './fields.ts';
import { HistoryEntry } from './history.ts';

/** Values of a record by the names of its fields. */
export const FieldValues = z.record(z.string(), z.unknown());
export type FieldValues = z.infer<typeof FieldValues>;

/** One of the values that a field can take, or the name behind a record id. */
export const FieldChoice = z.object({ id: z.string(), label: z.string(), parentId: z.string().optional() });
export type FieldChoice = z.infer<typeof FieldChoice>;

/** A correction that waits for the approval of the draft revision that carries it. */
export const PendingChanges = z.object({ changes: FieldValues, before: FieldValues });
export type PendingChanges = z.infer<typeof PendingChanges>;

/** What the dialog reads of a record beside the fields that the server names. */
export const EditedRow = z.looseObject({
  version: Version.default(0),
  status: z.string().nullish(),
  description: z.string().nullish(),
  note: z.string().nullish(),
  popId: uuid.nullish(),
  muffeId: uuid.nullish(),
  planId: uuid.nullish(),
  /** The values that the source documents tell, where somebody has corrected them. */
  original: FieldValues.nullish(),
  pendingChanges: PendingChanges.nullish(),
});
export type EditedRow = z.infer<typeof EditedRow>;

/** All that the edit dialog knows of an object, whatever its kind. */
export const ObjectEditInfo = z.object({
  row: EditedRow,
  /** What can be changed at once, in the order in which it is shown. */
  fields: z.array(z.string()),
  /** By field. They also name every record id that row, pending change and history hold. */
  choices: z.record(z.string(), z.array(FieldChoice)),
  canEdit: z.boolean(),
  /** A correction of the source documents, made by hand. */
  manual: z.object({ original: FieldValues }).nullable(),
  /** Newest first. */
  history: z.array(HistoryEntry),
});
export type ObjectEditInfo = z.infer<typeof ObjectEditInfo>;

const correctionReason = trimmedText(3, 4000);

export const ObjectEditInput = z
  .strictObject({
    version: Version,
    changes: FieldValues,
    sourceCorrection: z.boolean(),
    reason: correctionReason.optional(),
  })
  .refine(({ sourceCorrection, reason }) => !sourceCorrection || reason !== undefined);
export type ObjectEditInput = z.infer<typeof ObjectEditInput>;

export const TechnicalPreviewInput = z.strictObject({
  version: Version,
  changes: FieldValues,
  reason: correctionReason,
  sourceCorrection: z.boolean(),
});
export type TechnicalPreviewInput = z.infer<typeof TechnicalPreviewInput>;

/** Repeats what was previewed, with the preview's token. */
export const TechnicalApplyInput = TechnicalPreviewInput.extend({
  token: z.string(),
  confirmed: z.literal(true),
});
export type TechnicalApplyInput = z.infer<typeof TechnicalApplyInput>;

/** What a technical change would do, before anything is written. */
export const TechnicalPreview = z.object({
  before: FieldValues,
  after: FieldValues,
  changes: partOrEmpty({ pendingBefore: FieldValues.optional() }),
  dependencies: z.object({
    /** Finished work that it affects. */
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
  /** It takes effect with the approval of a new draft revision. */
  requiresRevision: z.boolean(),
  /** Codes of what forbids it. */
  blockers: z.array(z.string()),
  token: z.string(),
});
export type TechnicalPreview = z.infer<typeof TechnicalPreview>;

/** Tells the revision that a write has created, if it has. */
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

/** The short review in the history of an object. */
export const ReportReviewInput = z.strictObject({ version: Version, note: z.string() });
export type ReportReviewInput = z.infer<typeof ReportReviewInput>;

export const SPLICE_PROPOSAL_STATES = ['OPEN', 'RESOLVED', 'DISMISSED', 'SUPERSEDED'] as const;
export const SpliceProposalState = z.enum(SPLICE_PROPOSAL_STATES);
export type SpliceProposalState = z.infer<typeof SpliceProposalState>;

/** What the source documents suggest for a position of an EVS, until somebody has settled it. */
export const SpliceProposal = z.object({
  id: uuid,
  state: SpliceProposalState,
  sourceLabel: z.string(),
  evsNumber: z.number(),
  /** Unknown where the documents only name the EVS. */
  cassetteNumber: z.number().nullable(),
  positionCode: PositionCode.nullable(),
  conflicts: listOrEmpty(z.string()),
});
export type SpliceProposal = z.infer<typeof SpliceProposal>;
export const SpliceProposalPage = listOf(SpliceProposal);

export const SpliceProposalInput = z.strictObject({
  /** Of the plan. */
  version: Version,
  sourceTubeId: uuid,
  evsNumber: z.int().min(1).max(1_000_000),
  cassetteNumber: z.int().min(1).max(3),
  positionCode: PositionCode,
  sourceKey: trimmedText(1, 500).optional(),
});
export type SpliceProposalInput = z.infer<typeof SpliceProposalInput>;
