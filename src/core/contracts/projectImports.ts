import { z } from 'zod';
import {
  anyCode,
  flagOrFalse,
  listOrEmpty,
  looseNullable,
  looseNullish,
  looseOptional,
  numberOrZero,
  partOrEmpty,
  stringOrEmpty,
} from './answerFields.ts';
import { ColorCode } from './enumerations.ts';
import { lineText, text } from './fields.ts';
import { type ImportIssue, ImportPhysicalType, ImportSourceType, TargetPlanStatus } from './importModel.ts';
import { PreviewModel, ShownRegion } from './importPreview.ts';

const words = looseNullish(z.string());

export const ImportCounts = partOrEmpty({
  errorCount: numberOrZero,
  warningCount: numberOrZero,
  infoCount: numberOrZero,
  reviewRequiredCount: looseOptional(z.number()),
  kvzs: numberOrZero,
  schachts: numberOrZero,
  muffes: numberOrZero,
  pops: numberOrZero,
  evsUnits: numberOrZero,
  cables: numberOrZero,
  cableTubes: numberOrZero,
  spliceMapRows: numberOrZero,
  muffeSpliceAssignments: numberOrZero,
  muffeTransitAssignments: numberOrZero,
  muffeHouseDropAssignments: numberOrZero,
  popConfirmedAssignments: numberOrZero,
  muffeReserves: numberOrZero,
  popReserves: numberOrZero,
});
export type ImportCounts = Readonly<z.infer<typeof ImportCounts>>;

export const AppliedCounts = z.object({
  kvzs: numberOrZero,
  muffes: numberOrZero,
  evsUnits: numberOrZero,
  cables: numberOrZero,
  kvzChecklists: numberOrZero,
  muffeChecklists: numberOrZero,
  muffeAssignments: numberOrZero,
  popAssignments: numberOrZero,
  muffeReserves: numberOrZero,
  popReserves: numberOrZero,
});
export type AppliedCounts = Readonly<z.infer<typeof AppliedCounts>>;

export const ImportSummary = partOrEmpty({
  valid: flagOrFalse,
  /** Only false prevents the import. Undefined doesn't. */
  canApply: looseOptional(z.boolean()),
  requiresResolutionBeforeApply: looseOptional(z.boolean()),
  /** POP assignments whose EVS position is still undecided. */
  unresolvedAssignments: looseOptional(z.array(z.unknown())),
  counts: ImportCounts,
  appliedCounts: looseNullish(AppliedCounts),
});
export type ImportSummary = Readonly<z.infer<typeof ImportSummary>>;

export const MatchedProject = z.object({
  projectId: stringOrEmpty,
  name: stringOrEmpty,
  locality: stringOrEmpty,
  existingCounts: partOrEmpty({
    kvzs: numberOrZero,
    muffes: numberOrZero,
    pops: numberOrZero,
    cables: numberOrZero,
  }),
});
export type MatchedProject = Readonly<z.infer<typeof MatchedProject>>;

/** How an import compares with the existing projects of the company. */
export const ImportDiff = z.object({
  /** Whether no existing project matches the import, so that a new one may be created. */
  canApply: flagOrFalse,
  blockingReasons: listOrEmpty(stringOrEmpty),
  matchedProjects: listOrEmpty(MatchedProject),
});
export type ImportDiff = Readonly<z.infer<typeof ImportDiff>>;

/** Answer to a separate request for the comparison. */
export const ImportDiffAnswer = z.object({ diff: ImportDiff });

export const ImportSourceMetadata = partOrEmpty({
  projectName: words,
  locality: words,
  popDesignations: looseNullish(z.array(z.string())),
  documentVersion: words,
  /** Whether the uploaded workbook is stored, so that users can correct it. */
  excelSourceAvailable: looseOptional(z.boolean()),
  popReviewRevision: looseOptional(z.int()),
  /** Whether the server created the POP because the source names none. */
  popAutoCreated: looseOptional(z.boolean()),
  reviewedAutoPopCableKeys: looseOptional(z.array(z.string())),
  reviewedAutoPopEvsKeys: looseOptional(z.array(z.string())),
  sheetNames: looseOptional(z.array(z.string())),
  sourceRowCounts: looseOptional(z.record(z.string(), z.number())),
});
export type ImportSourceMetadata = Readonly<z.infer<typeof ImportSourceMetadata>>;

export const BalanceEntry = z.object({
  kvzNumber: stringOrEmpty,
  cableCapacityTubes: numberOrZero,
  activeTubes: numberOrZero,
  proposedReserveTubes: listOrEmpty(numberOrZero),
});
export type BalanceEntry = Readonly<z.infer<typeof BalanceEntry>>;

/** Values that the server has derived from a PDF. Users accept them as a group. */
export const DerivedGroup = z.object({
  /** `DERIVED_EVS_SEQUENCE`, `DERIVED_VECTOR_TRANSIT`, or a group about the number of fibres. */
  group: stringOrEmpty,
  /** The last part of the title's translation key. */
  titleKey: stringOrEmpty,
  accepted: flagOrFalse,
  canGroupAccept: flagOrFalse,
  itemCount: numberOrZero,
  conflictCount: numberOrZero,
  page: looseOptional(z.number()),
  region: looseOptional(ShownRegion),
  details: partOrEmpty({
    evsCount: looseOptional(z.number()),
    proposedAssignments: looseOptional(z.number()),
    muffes: looseOptional(z.array(stringOrEmpty)),
    cables: looseOptional(z.array(stringOrEmpty)),
    entries: looseOptional(z.array(BalanceEntry)),
  }),
});
export type DerivedGroup = Readonly<z.infer<typeof DerivedGroup>>;

/**
 * An item to review after a PDF has been read. Red items are conflicts to resolve, yellow ones are warnings to
 * accept.
 */
export const ReviewItem = z.object({
  id: stringOrEmpty,
  level: anyCode<'RED' | 'YELLOW'>().catch('YELLOW'),
  status: z.enum(['OPEN', 'RESOLVED', 'ACCEPTED']).catch('OPEN'),
  category: stringOrEmpty,
  code: stringOrEmpty,
  objectLabel: stringOrEmpty,
  originalValue: looseOptional(z.string()),
  proposedValue: looseOptional(z.string()),
  reason: stringOrEmpty,
  canAcceptWarning: flagOrFalse,
  page: looseOptional(z.number()),
  region: looseOptional(ShownRegion),
  details: looseOptional(
    z.object({
      tubeNumber: looseOptional(z.number().or(z.string())),
      cableDesignation: looseOptional(z.string()),
      suggestedResolution: looseOptional(z.object({ referenceEvsNumber: looseOptional(z.number()) })),
      textColor: looseOptional(ColorCode),
      actualActiveBundles: looseOptional(z.number()),
    }),
  ),
});
export type ReviewItem = Readonly<z.infer<typeof ReviewItem>>;

export const ReviewSummary = z.object({
  reviewRevision: looseOptional(z.int()),
  /** Whether no red item is open and every group has been accepted. */
  canAcceptResult: flagOrFalse,
  canAcceptAllDerived: flagOrFalse,
  hasSourcePdf: flagOrFalse,
  counts: partOrEmpty({
    redOpen: numberOrZero,
    yellowOpen: numberOrZero,
    yellowAccepted: numberOrZero,
    resolvedCount: numberOrZero,
    derivedGroupsPending: numberOrZero,
  }),
  checks: partOrEmpty({
    structureRecognized: flagOrFalse,
    cablesVerified: flagOrFalse,
    topologyReconstructed: flagOrFalse,
  }),
  derivedGroups: listOrEmpty(DerivedGroup),
  items: listOrEmpty(ReviewItem),
});
export type ReviewSummary = Readonly<z.infer<typeof ReviewSummary>>;

const Issue = z
  .custom<ImportIssue>((issue) => typeof issue === 'object' && issue !== null)
  .transform(readIssue);

/** Corrects only the fields that the screens use, since there can be thousands of issues. */
function readIssue(issue: ImportIssue): ImportIssue {
  const { code, message, objectKey, details, lineage } = issue;
  return {
    ...issue,
    code: code ?? '',
    message: message ?? '',
    objectKey: objectKey ?? undefined,
    details: details ?? undefined,
    lineage: lineage ?? undefined,
  };
}

export const ImportSession = z.object({
  sessionId: z.string(),
  /** The import is still under review unless the status is `APPROVED`, `APPLIED`, `FAILED` or `CANCELLED`. */
  status: stringOrEmpty,
  sourceType: ImportSourceType.catch('MANUAL'),
  sourceFilename: stringOrEmpty,
  version: numberOrZero,
  normalizedModelHash: stringOrEmpty,
  warningsAcknowledged: flagOrFalse,
  targetPlanStatus: TargetPlanStatus.catch('APPROVED'),
  /** Only a complete import has a `diff`. A partial analysis doesn't. */
  diff: ImportDiff,
  summary: ImportSummary,
  errors: listOrEmpty(Issue),
  warnings: listOrEmpty(Issue),
  infos: listOrEmpty(Issue),
  previewModel: looseNullish(PreviewModel),
  sourceMetadata: ImportSourceMetadata,
  reviewSummary: looseNullish(ReviewSummary),
  validatedAt: words,
  projectId: words,
  failureReason: words,
});
export type ImportSession = Readonly<z.infer<typeof ImportSession>>;

export const PopNode = z.object({
  id: stringOrEmpty,
  designation: stringOrEmpty,
  physicalType: ImportPhysicalType.catch('POP'),
  address: looseOptional(z.string()),
  reviewStatus: anyCode<
    'SOURCE_DETECTED_REVIEW_REQUIRED' | 'AUTO_CREATED_REVIEW_REQUIRED' | 'CONFIRMED' | 'REJECTED'
  >().catch('SOURCE_DETECTED_REVIEW_REQUIRED'),
});
export type PopNode = Readonly<z.infer<typeof PopNode>>;

export const PopReference = z.object({
  id: stringOrEmpty,
  text: stringOrEmpty,
  page: numberOrZero,
  linkedPopNodeId: looseOptional(z.string()),
});
export type PopReference = Readonly<z.infer<typeof PopReference>>;

/** A designation found on a page of the PDF. */
export const PdfCandidate = z.object({
  id: stringOrEmpty,
  kind: stringOrEmpty,
  label: stringOrEmpty,
  page: numberOrZero,
  x: numberOrZero,
  y: numberOrZero,
});
export type PdfCandidate = Readonly<z.infer<typeof PdfCandidate>>;

const numberOrNull = looseNullable(z.number());

export const PartialCable = z.object({
  id: stringOrEmpty,
  label: stringOrEmpty,
  rezizCount: numberOrNull,
  ductCount: numberOrNull,
  ductDiameterMm: numberOrNull,
  ductColor: stringOrEmpty,
  printedLengthMeters: numberOrNull,
});
export type PartialCable = Readonly<z.infer<typeof PartialCable>>;

export const PartialAssignment = z.object({
  id: stringOrEmpty,
  observedBd: numberOrNull,
  observedHkBd: numberOrNull,
  evsNumber: numberOrNull,
  reserve: flagOrFalse,
});
export type PartialAssignment = Readonly<z.infer<typeof PartialAssignment>>;

export const PresumedConnection = z.object({
  id: stringOrEmpty,
  sourceId: stringOrEmpty,
  targetId: stringOrEmpty,
  page: numberOrZero,
  segmentIds: listOrEmpty(z.unknown()),
  reviewStatus: anyCode<'REVIEW_REQUIRED' | 'CONFIRMED' | 'REJECTED'>().catch('REVIEW_REQUIRED'),
  cableId: looseNullable(z.string()),
});
export type PresumedConnection = Readonly<z.infer<typeof PresumedConnection>>;

/** What the server could read of a PDF, if that isn't enough to create a project. It has no `diff`. */
export const PartialPdfAnalysis = z.object({
  sessionId: z.string(),
  reviewRevision: numberOrZero,
  modelHash: stringOrEmpty,
  pageCount: numberOrZero,
  issues: listOrEmpty(stringOrEmpty),
  popNodes: listOrEmpty(PopNode),
  popReferences: looseOptional(z.array(PopReference)),
  candidates: listOrEmpty(PdfCandidate),
  cables: listOrEmpty(PartialCable),
  rezizAssignments: listOrEmpty(PartialAssignment),
  connections: listOrEmpty(PresumedConnection),
});
export type PartialPdfAnalysis = Readonly<z.infer<typeof PartialPdfAnalysis>>;

/**
 * Answer to uploading or reopening an import in any file format. A malformed complete import must not pass as a
 * partial analysis.
 */
export const ImportAnswer = z.union([ImportSession, z.custom(hasNoDiff).pipe(PartialPdfAnalysis)]);
export type ImportAnswer = ImportSession | PartialPdfAnalysis;

function hasNoDiff(answer: unknown): boolean {
  return Object(answer).diff == null;
}

export function isFullSession(answer: ImportAnswer): answer is ImportSession {
  return 'diff' in answer;
}

export const DraftStage = z.enum([
  'UPLOADED',
  'NEEDS_REVIEW',
  'IN_PROGRESS',
  'READY_TO_IMPORT',
  'IMPORTED',
  'CANCELLED',
  'FAILED',
]);
export type DraftStage = z.infer<typeof DraftStage>;

/** An earlier import, in the list of the upload step. */
export const ProjectImportDraft = z.object({
  sessionId: z.string(),
  projectName: stringOrEmpty,
  sourceFilename: stringOrEmpty,
  displayStage: anyCode<DraftStage>().catch('UPLOADED'),
  createdAt: stringOrEmpty,
  updatedAt: stringOrEmpty,
  errorCount: numberOrZero,
  warningCount: numberOrZero,
  counts: partOrEmpty({ kvzs: numberOrZero, muffes: numberOrZero }),
  canResume: flagOrFalse,
  canCancel: flagOrFalse,
  canDelete: flagOrFalse,
  projectId: words,
});
export type ProjectImportDraft = Readonly<z.infer<typeof ProjectImportDraft>>;

export const ImportDraftList = z.object({ items: listOrEmpty(ProjectImportDraft) });
export type ImportDraftList = z.infer<typeof ImportDraftList>;

export const ApplyResult = z.object({
  applied: flagOrFalse,
  projectId: z.string(),
  counts: looseNullish(AppliedCounts),
  /** Whether an earlier request had already created the project. */
  idempotent: flagOrFalse,
});
export type ApplyResult = Readonly<z.infer<typeof ApplyResult>>;

const popFields = {
  nodeId: z.string(),
  designation: lineText(1, 120),
  address: lineText(0, 500).optional(),
  physicalType: ImportPhysicalType,
};

/** A user's decision about the POP of an import. */
export const PopReview = z.discriminatedUnion('decision', [
  z.strictObject({ decision: z.literal('EDIT'), ...popFields }),
  z.strictObject({ decision: z.literal('CONFIRM'), ...popFields }),
  z.strictObject({ decision: z.literal('REJECT'), nodeId: z.string() }),
  z.strictObject({ decision: z.literal('CONFIRM_CABLE'), nodeId: z.string(), cableKey: z.string() }),
  z.strictObject({ decision: z.literal('CONFIRM_EVS'), nodeId: z.string(), evsKey: z.string() }),
  z.strictObject({
    decision: z.literal('LINK_REFERENCE'),
    nodeId: z.string(),
    /** Only for a partial analysis. */
    referenceId: z.string().optional(),
    /** Only for a complete import: the key of the POP at the cable's end. */
    referenceKey: z.string().optional(),
  }),
]);
export type PopReview = Readonly<z.infer<typeof PopReview>>;

/** A user's decision about a presumed connection in a partial analysis. */
export const ConnectionReview = z.discriminatedUnion('decision', [
  z.strictObject({ decision: z.enum(['CONFIRM', 'REJECT', 'PENDING']), connectionId: z.string() }),
  z.strictObject({
    decision: z.literal('CORRECT'),
    connectionId: z.string(),
    targetId: z.string(),
    /** Null or an empty text if the connection has no cable. */
    cableId: z.string().nullable(),
  }),
]);
export type ConnectionReview = Readonly<z.infer<typeof ConnectionReview>>;

/** Stands for all groups without conflicts. */
export const ALL_SAFE_DERIVED = 'ALL_SAFE_DERIVED';

/** A user's decision about values that were read from a PDF. */
export const ReviewAction = z.discriminatedUnion('type', [
  z.strictObject({ type: z.literal('ACCEPT_DERIVED_GROUP'), group: z.string() }),
  z.strictObject({ type: z.literal('ACCEPT_ALL_WARNINGS') }),
  z.strictObject({ type: z.literal('ACCEPT_WARNING'), warningKey: z.string() }),
  z.strictObject({
    type: z.literal('RESOLVE_EVS_CONFLICT_AS_OWNER_RESERVE'),
    cableDesignation: z.string(),
    tubeNumber: z.number(),
    referenceEvsNumber: z.int().min(1).max(200).nullable(),
  }),
  z.strictObject({
    type: z.literal('UPDATE_SCHACHT_ADDRESS'),
    schachtNumber: z.string(),
    address: lineText(1, 500),
  }),
  z.strictObject({
    type: z.literal('UPDATE_CABLE_COLOR'),
    cableDesignation: z.string(),
    color: ColorCode.nullable(),
  }),
  z.strictObject({
    type: z.literal('UPDATE_KVZ_ACTIVE_BUNDLES'),
    kvzNumber: z.string(),
    activeBundlesCount: z.int().min(1).max(48),
  }),
]);
export type ReviewAction = Readonly<z.infer<typeof ReviewAction>>;

/** A `ReviewAction` with the state of the import that it is based on. */
export const ReviewActionInput = z.strictObject({
  expectedReviewRevision: z.int(),
  expectedModelHash: z.string(),
  action: ReviewAction,
});
export type ReviewActionInput = z.infer<typeof ReviewActionInput>;

export const ApprovalInput = z.strictObject({
  warningsAcknowledged: z.boolean(),
  normalizedModelHash: z.string(),
  targetPlanStatus: TargetPlanStatus,
  /** Only for a PDF. */
  expectedReviewRevision: z.int().optional(),
  /** Both fields are only set to create a separate project although an existing one matches. */
  allowSeparateProjectCopy: z.literal(true).optional(),
  projectName: lineText(1, 200).optional(),
});
export type ApprovalInput = z.infer<typeof ApprovalInput>;

export const ApplyInput = z.strictObject({ idempotencyKey: text(1, 200) });
export type ApplyInput = z.infer<typeof ApplyInput>;
