import { z } from 'zod';
import { asItComes } from './asItComes.ts';
import { ColorCode } from './enumerations.ts';
import { lineText, text } from './fields.ts';
import {
  type ImportIssue,
  ImportPhysicalType,
  type ImportRegion,
  ImportSourceType,
  TargetPlanStatus,
} from './importModel.ts';
import type { PreviewModel } from './importPreview.ts';

const count = z.int();

export const ImportCounts = z.object({
  errorCount: count,
  warningCount: count,
  infoCount: count,
  reviewRequiredCount: count.optional(),
  kvzs: count,
  schachts: count,
  muffes: count,
  pops: count,
  evsUnits: count,
  cables: count,
  cableTubes: count,
  spliceMapRows: count,
  muffeSpliceAssignments: count,
  muffeTransitAssignments: count,
  muffeHouseDropAssignments: count,
  popConfirmedAssignments: count,
  muffeReserves: count,
  popReserves: count,
});
export type ImportCounts = Readonly<z.infer<typeof ImportCounts>>;

export const AppliedCounts = z.object({
  kvzs: count,
  muffes: count,
  evsUnits: count,
  cables: count,
  kvzChecklists: count,
  muffeChecklists: count,
  muffeAssignments: count,
  popAssignments: count,
  muffeReserves: count,
  popReserves: count,
});
export type AppliedCounts = Readonly<z.infer<typeof AppliedCounts>>;

export const ImportSummary = z.object({
  valid: z.boolean(),
  canApply: z.boolean().optional(),
  requiresResolutionBeforeApply: z.boolean().optional(),
  /** POP assignments whose EVS position is still open. */
  unresolvedAssignments: z.array(z.unknown()).optional(),
  counts: ImportCounts,
  appliedCounts: AppliedCounts.nullish(),
});
export type ImportSummary = Readonly<z.infer<typeof ImportSummary>>;

export const MatchedProject = z.object({
  projectId: z.string(),
  name: z.string(),
  locality: z.string(),
  existingCounts: z.object({ kvzs: count, muffes: count, pops: count, cables: count }),
});
export type MatchedProject = Readonly<z.infer<typeof MatchedProject>>;

/** How an import compares with the company's projects. */
export const ImportDiff = z.object({
  /** No existing project matches, so that a new one may be created. */
  canApply: z.boolean(),
  blockingReasons: z.array(z.string()),
  matchedProjects: z.array(MatchedProject),
});
export type ImportDiff = Readonly<z.infer<typeof ImportDiff>>;

/** The answer of the comparison's own request. */
export const ImportDiffAnswer = z.object({ diff: ImportDiff });

export const ImportSourceMetadata = z.object({
  projectName: z.string().nullish(),
  locality: z.string().nullish(),
  popDesignations: z.array(z.string()).nullish(),
  documentVersion: z.string().nullish(),
  /** The uploaded workbook is stored and can be corrected. */
  excelSourceAvailable: z.boolean().optional(),
  popReviewRevision: z.int().optional(),
  /** The source names no POP, so that the service made one. */
  popAutoCreated: z.boolean().optional(),
  reviewedAutoPopCableKeys: z.array(z.string()).optional(),
  reviewedAutoPopEvsKeys: z.array(z.string()).optional(),
  sheetNames: z.array(z.string()).optional(),
  sourceRowCounts: z.record(z.string(), count).optional(),
});
export type ImportSourceMetadata = Readonly<z.infer<typeof ImportSourceMetadata>>;

/** Values that follow from a PDF without a conflict. */
export interface DerivedGroup {
  /** `DERIVED_EVS_SEQUENCE`, `DERIVED_VECTOR_TRANSIT`, or one of the fibre balance. */
  readonly group: string;
  /** The last part of the title's key. */
  readonly titleKey: string;
  readonly accepted: boolean;
  readonly canGroupAccept: boolean;
  readonly itemCount: number;
  readonly conflictCount: number;
  readonly page?: number;
  readonly region?: ImportRegion;
  readonly details: {
    readonly evsCount?: number;
    readonly proposedAssignments?: number;
    readonly muffes?: readonly string[];
    readonly cables?: readonly string[];
    readonly entries?: readonly BalanceEntry[];
  };
}

export interface BalanceEntry {
  readonly kvzNumber: string;
  readonly cableCapacityTubes: number;
  readonly activeTubes: number;
  readonly proposedReserveTubes: readonly number[];
}

/** One finding of the reading of a PDF: red is a conflict to settle, yellow a note to accept. */
export interface ReviewItem {
  readonly id: string;
  readonly level: 'RED' | 'YELLOW';
  readonly status: 'OPEN' | 'RESOLVED' | 'ACCEPTED';
  readonly category: string;
  readonly code: string;
  readonly objectLabel: string;
  readonly originalValue?: string;
  readonly proposedValue?: string;
  readonly reason: string;
  readonly canAcceptWarning: boolean;
  readonly page?: number;
  readonly region?: ImportRegion;
  readonly details?: {
    readonly tubeNumber?: number | string;
    readonly cableDesignation?: string;
    readonly suggestedResolution?: { readonly referenceEvsNumber?: number };
    readonly textColor?: ColorCode;
    readonly actualActiveBundles?: number;
  };
}

export const ReviewSummary = z.object({
  reviewRevision: z.int().optional(),
  /** Nothing red is open and every group is accepted. */
  canAcceptResult: z.boolean(),
  canAcceptAllDerived: z.boolean(),
  hasSourcePdf: z.boolean(),
  counts: z.object({
    redOpen: count,
    yellowOpen: count,
    yellowAccepted: count,
    resolvedCount: count,
    derivedGroupsPending: count,
  }),
  checks: z.object({
    structureRecognized: z.boolean(),
    cablesVerified: z.boolean(),
    topologyReconstructed: z.boolean(),
  }),
  derivedGroups: z.array(asItComes<DerivedGroup>()),
  items: z.array(asItComes<ReviewItem>()),
});
export type ReviewSummary = Readonly<z.infer<typeof ReviewSummary>>;

export const ImportSession = z.object({
  sessionId: z.string(),
  /** `APPROVED`, `APPLIED` and `FAILED` say what became of it; with every other status it is still under review. */
  status: z.string(),
  sourceType: ImportSourceType,
  sourceFilename: z.string(),
  version: z.int(),
  normalizedModelHash: z.string(),
  warningsAcknowledged: z.boolean(),
  targetPlanStatus: TargetPlanStatus,
  diff: ImportDiff,
  summary: ImportSummary,
  errors: z.array(asItComes<ImportIssue>()),
  warnings: z.array(asItComes<ImportIssue>()),
  infos: z.array(asItComes<ImportIssue>()),
  previewModel: asItComes<PreviewModel>().nullish(),
  sourceMetadata: ImportSourceMetadata,
  reviewSummary: ReviewSummary.nullish(),
  validatedAt: z.string().nullish(),
  projectId: z.string().nullish(),
  failureReason: z.string().nullish(),
});
export type ImportSession = Readonly<z.infer<typeof ImportSession>>;

export const PopNode = z.object({
  id: z.string(),
  designation: z.string(),
  physicalType: ImportPhysicalType,
  address: z.string().optional(),
  reviewStatus: z.enum([
    'SOURCE_DETECTED_REVIEW_REQUIRED',
    'AUTO_CREATED_REVIEW_REQUIRED',
    'CONFIRMED',
    'REJECTED',
  ]),
});
export type PopNode = Readonly<z.infer<typeof PopNode>>;

export const PopReference = z.object({
  id: z.string(),
  text: z.string(),
  page: z.int(),
  linkedPopNodeId: z.string().optional(),
});
export type PopReference = Readonly<z.infer<typeof PopReference>>;

/** A designation found on a page. */
export const PdfCandidate = z.object({
  id: z.string(),
  kind: z.string(),
  label: z.string(),
  page: z.int(),
  x: z.number(),
  y: z.number(),
});
export type PdfCandidate = Readonly<z.infer<typeof PdfCandidate>>;

export const PartialCable = z.object({
  id: z.string(),
  label: z.string(),
  rezizCount: z.int().nullable(),
  ductCount: z.number().nullable(),
  ductDiameterMm: z.number().nullable(),
  ductColor: z.string(),
  printedLengthMeters: z.number().nullable(),
});
export type PartialCable = Readonly<z.infer<typeof PartialCable>>;

export const PartialAssignment = z.object({
  id: z.string(),
  observedBd: z.int().nullable(),
  observedHkBd: z.int().nullable(),
  evsNumber: z.int().nullable(),
  reserve: z.boolean(),
});
export type PartialAssignment = Readonly<z.infer<typeof PartialAssignment>>;

export const PresumedConnection = z.object({
  id: z.string(),
  sourceId: z.string(),
  targetId: z.string(),
  page: z.int(),
  segmentIds: z.array(z.string()),
  reviewStatus: z.enum(['REVIEW_REQUIRED', 'CONFIRMED', 'REJECTED']),
  cableId: z.string().nullable(),
});
export type PresumedConnection = Readonly<z.infer<typeof PresumedConnection>>;

/** What the service could read of a PDF when that isn't enough for a project. It has no `diff`. */
export const PartialPdfAnalysis = z.object({
  sessionId: z.string(),
  reviewRevision: z.int(),
  modelHash: z.string(),
  pageCount: z.int(),
  issues: z.array(z.string()),
  popNodes: z.array(PopNode),
  popReferences: z.array(PopReference).optional(),
  candidates: z.array(PdfCandidate),
  cables: z.array(PartialCable),
  rezizAssignments: z.array(PartialAssignment),
  connections: z.array(PresumedConnection),
});
export type PartialPdfAnalysis = Readonly<z.infer<typeof PartialPdfAnalysis>>;

/** Upload and restore answer either, whatever the file's format. */
export const ImportAnswer = z.union([ImportSession, PartialPdfAnalysis]);
export type ImportAnswer = ImportSession | PartialPdfAnalysis;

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

/** An earlier import in the list of the upload step. */
export const ProjectImportDraft = z.object({
  sessionId: z.string(),
  projectName: z.string(),
  sourceFilename: z.string(),
  displayStage: DraftStage,
  createdAt: z.string(),
  updatedAt: z.string(),
  errorCount: count,
  warningCount: count,
  counts: z.object({ kvzs: count, muffes: count }),
  canResume: z.boolean(),
  canCancel: z.boolean(),
  canDelete: z.boolean(),
  projectId: z.string().nullish(),
});
export type ProjectImportDraft = Readonly<z.infer<typeof ProjectImportDraft>>;

export const ImportDraftList = z.object({ items: z.array(ProjectImportDraft) });

export const ApplyResult = z.object({
  applied: z.boolean(),
  projectId: z.string(),
  counts: AppliedCounts.nullish(),
  /** A repeated request got the project that was created before. */
  idempotent: z.boolean(),
});
export type ApplyResult = Readonly<z.infer<typeof ApplyResult>>;

const popFields = {
  nodeId: z.string(),
  designation: lineText(1, 120),
  address: lineText(0, 500).optional(),
  physicalType: ImportPhysicalType,
};

/** A decision on the POP of an import. */
export const PopReview = z.discriminatedUnion('decision', [
  z.strictObject({ decision: z.literal('EDIT'), ...popFields }),
  z.strictObject({ decision: z.literal('CONFIRM'), ...popFields }),
  z.strictObject({ decision: z.literal('REJECT'), nodeId: z.string() }),
  z.strictObject({ decision: z.literal('CONFIRM_CABLE'), nodeId: z.string(), cableKey: z.string() }),
  z.strictObject({ decision: z.literal('CONFIRM_EVS'), nodeId: z.string(), evsKey: z.string() }),
  z.strictObject({
    decision: z.literal('LINK_REFERENCE'),
    nodeId: z.string(),
    /** Of a partial analysis. */
    referenceId: z.string().optional(),
    /** Of a full session: the key as the cable end holds it. */
    referenceKey: z.string().optional(),
  }),
]);
export type PopReview = Readonly<z.infer<typeof PopReview>>;

/** A decision on a presumed connection of a partial analysis. */
export const ConnectionReview = z.discriminatedUnion('decision', [
  z.strictObject({ decision: z.enum(['CONFIRM', 'REJECT', 'PENDING']), connectionId: z.string() }),
  z.strictObject({
    decision: z.literal('CORRECT'),
    connectionId: z.string(),
    targetId: z.string(),
    /** Empty or null: no cable. */
    cableId: z.string().nullable(),
  }),
]);
export type ConnectionReview = Readonly<z.infer<typeof ConnectionReview>>;

/** All groups without conflicts at once. */
export const ALL_SAFE_DERIVED = 'ALL_SAFE_DERIVED';

/** A decision on what was read from a PDF. */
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

/** Beside a `ReviewAction`: the state it was decided on. */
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
  /** Of a PDF. */
  expectedReviewRevision: z.int().optional(),
  /** Both only for a project of its own beside one that matches. */
  allowSeparateProjectCopy: z.literal(true).optional(),
  projectName: lineText(1, 200).optional(),
});
export type ApprovalInput = z.infer<typeof ApprovalInput>;

export const ApplyInput = z.strictObject({ idempotencyKey: text(1, 200) });
export type ApplyInput = z.infer<typeof ApplyInput>;
