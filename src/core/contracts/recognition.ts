import { z } from 'zod';
import {
  anyCode,
  anything,
  flagOrFalse,
  listOrEmpty,
  looseNullable,
  looseNullish,
  numberOrZero,
  partOrEmpty,
  shownPageOf,
  stringOrEmpty,
} from './answerFields.ts';
import { FieldValues } from './editing.ts';
import type { IMPORT_ENTRY_STATES } from './enumerations.ts';
import { trimmedText, uuid, Version } from './fields.ts';
import { ImportEntry } from './importEntries.ts';
import { shownPage, shownRectangle } from './sourceRegions.ts';

export const ANALYSIS_STATES = [
  'QUEUED',
  'RUNNING',
  'REVIEW_REQUIRED',
  'COMPLETED',
  'FAILED',
  'CANCELLED',
] as const;

type AnalysisState = (typeof ANALYSIS_STATES)[number];

const counts = looseNullish(z.record(z.string(), numberOrZero));

/** One reading of a document by the server. */
export const AnalysisJob = z.object({
  id: z.string(),
  version: numberOrZero,
  createdAt: stringOrEmpty,
  algorithmVersion: stringOrEmpty,
  state: anyCode<AnalysisState>().catch('QUEUED'),
  /** A code of the catalogue. */
  stage: stringOrEmpty,
  /** In percent. */
  progress: numberOrZero,
  processedPages: numberOrZero,
  objectCount: numberOrZero,
  conflictCount: numberOrZero,
  reviewCount: numberOrZero,
  errorCode: looseNullish(z.string()),
  cancelRequested: flagOrFalse,
  summary: looseNullish(
    z.object({
      /** Whether the document's format is known. */
      compatibility: looseNullish(
        z.object({
          handlerId: stringOrEmpty,
          handlerVersion: stringOrEmpty,
          status: anyCode<'SUPPORTED' | 'PARTIALLY_SUPPORTED' | 'UNSUPPORTED'>().catch('UNSUPPORTED'),
          missing: listOrEmpty(stringOrEmpty),
        }),
      ),
      topologyCounts: counts,
      /** Of entries, by kind. */
      counts,
      warnings: listOrEmpty(
        z
          .string()
          .or(z.object({ pageNumber: looseNullish(z.number()), code: stringOrEmpty }))
          .catch(''),
      ),
    }),
  ),
});
export type AnalysisJob = z.infer<typeof AnalysisJob>;
/** The newest first. */
export const AnalysisJobPage = shownPageOf(AnalysisJob);
export type AnalysisJobPage = z.infer<typeof AnalysisJobPage>;

export const AnalysisInput = z.strictObject({
  /** Of the document. */
  version: Version,
  /** Whether text that can't be read is recognised by its looks. */
  ocr: z.boolean(),
});
export type AnalysisInput = z.infer<typeof AnalysisInput>;

export const AnalysisStarted = z.object({ id: z.string() });

/** Where in the document a field of an entry was read. */
export const FieldEvidence = z.object({
  id: z.string(),
  entryId: stringOrEmpty,
  regionId: stringOrEmpty,
  fieldCode: stringOrEmpty,
  /** An object tells of a relationship. */
  normalized: anything,
  rawText: stringOrEmpty,
  method: anyCode<'EMBEDDED' | 'OCR' | 'GEOMETRY' | 'MIXED'>().catch('EMBEDDED'),
  source: partOrEmpty({ pageNumber: shownPage, rectangle: partOrEmpty(shownRectangle) }),
});
export type FieldEvidence = z.infer<typeof FieldEvidence>;
export const FieldEvidencePage = shownPageOf(FieldEvidence);

export const PROPOSED_EDGE_STATES = [
  'NEW',
  'CONFIRMED',
  'REJECTED',
  'CONFLICT',
] as const satisfies readonly (typeof IMPORT_ENTRY_STATES)[number][];

type ProposedEdgeState = (typeof PROPOSED_EDGE_STATES)[number];

/** Null where an end is open, which the service may also tell by an empty text. */
const openEnd = looseNullable(z.string().min(1));

/** A connection that a run proposes between two of its entries. */
export const ProposedEdge = z.object({
  id: z.string(),
  version: numberOrZero,
  relationType: stringOrEmpty,
  sourceEntryId: openEnd,
  targetEntryId: openEnd,
  sourceEntry: looseNullish(ImportEntry),
  targetEntry: looseNullish(ImportEntry),
  status: anyCode<ProposedEdgeState>().catch('NEW'),
  reason: stringOrEmpty,
  data: partOrEmpty({
    regionId: stringOrEmpty,
    pageNumber: shownPage,
    rectangle: partOrEmpty(shownRectangle),
  }),
});
export type ProposedEdge = z.infer<typeof ProposedEdge>;
export const ProposedEdgePage = shownPageOf(ProposedEdge);

const reason = trimmedText(3, 4000);

export const ProposedEdgeInput = z.strictObject({
  version: Version,
  sourceEntryId: uuid.nullable(),
  targetEntryId: uuid.nullable(),
  status: z.enum(PROPOSED_EDGE_STATES),
  reason,
});
export type ProposedEdgeInput = z.infer<typeof ProposedEdgeInput>;

export const EntryMergeInput = z.strictObject({
  primaryId: uuid,
  primaryVersion: Version,
  secondaryId: uuid,
  secondaryVersion: Version,
  reason,
});
export type EntryMergeInput = z.infer<typeof EntryMergeInput>;

export const TOPOLOGY_CATEGORIES = ['EXACT', 'REVIEW', 'CONFLICT', 'UNRECOGNIZED'] as const;

/** What a reviewer can say of a connection, by its type. */
export const TOPOLOGY_REVIEW_FIELDS: Readonly<Record<string, readonly string[]>> = {
  SPLICE_ASSIGNMENT: [
    'sourceSegmentKey',
    'targetSegmentKey',
    'ownerKey',
    'cableEndKey',
    'targetEndKey',
    'sourceTube',
    'targetTube',
    'evsNumber',
  ],
  SPLICE_RESERVE: ['sourceSegmentKey', 'ownerKey', 'cableEndKey', 'sourceTube', 'evsNumber'],
  CABLE_CONTINUITY: ['sourceSegmentKey', 'targetSegmentKey'],
  CABLE_TERMINATION: ['ownerKey'],
  EVS_CABLE_REFERENCE: ['sourceSegmentKey', 'ownerKey', 'cableEndKey', 'evsNumber'],
  EVS_TUBE_REFERENCE: ['sourceSegmentKey', 'ownerKey', 'cableEndKey', 'sourceTube', 'evsNumber'],
};

type TopologyCategory = (typeof TOPOLOGY_CATEGORIES)[number];

/** An object or a connection that a run derives from a document. A node has a `kind`, a connection a `type`. */
export const TopologyItem = z.object({
  id: z.string(),
  key: stringOrEmpty,
  version: numberOrZero,
  kind: looseNullish(z.string()),
  type: looseNullish(z.string()),
  category: anyCode<TopologyCategory>().catch('UNRECOGNIZED'),
  status: looseNullish(anyCode<'CONFIRMED' | 'REJECTED' | 'NEW'>()),
  reason: looseNullish(z.string()),
  fields: FieldValues.catch({}),
  /** The last one that somebody took by hand. */
  decision: looseNullish(z.object({ fields: FieldValues.catch({}), comment: stringOrEmpty })),
  /** What the form begins with. */
  reviewFields: looseNullish(FieldValues),
  /** A newer run says something else than the decision. */
  manualNotice: z.unknown().transform(Boolean).optional(),
  sources: listOrEmpty(
    z.object({
      rawText: stringOrEmpty,
      reason: looseNullish(z.string()),
      pageNumber: shownPage,
      rectangle: partOrEmpty(shownRectangle),
    }),
  ),
});
export type TopologyItem = z.infer<typeof TopologyItem>;

/** A node with what lies below it. */
export interface TopologyBranch {
  readonly id: string;
  readonly key: string;
  readonly kind: string;
  readonly fields: Readonly<Record<string, unknown>>;
  readonly children: readonly TopologyBranch[];
}
export const TopologyBranch: z.ZodType<TopologyBranch> = z.object({
  id: z.string(),
  key: stringOrEmpty,
  kind: stringOrEmpty,
  fields: FieldValues.catch({}),
  get children() {
    return listOrEmpty(TopologyBranch);
  },
});

export const AnalysisTopology = shownPageOf(TopologyItem).extend({
  statistics: partOrEmpty({
    nodes: numberOrZero,
    edges: numberOrZero,
    exact: numberOrZero,
    review: numberOrZero,
    conflict: numberOrZero,
    confirmed: numberOrZero,
  }),
  tree: listOrEmpty(TopologyBranch),
  /** Only with the EVS. */
  quality: looseNullish(
    z.object({
      evsNumbers: partOrEmpty({
        status: stringOrEmpty,
        detectedCount: numberOrZero,
        referenceCount: numberOrZero,
        tp: numberOrZero,
        fp: numberOrZero,
        fn: numberOrZero,
      }),
      evsCableReferences: partOrEmpty({ unconfirmedPhysicalBindings: numberOrZero }),
    }),
  ),
});
export type AnalysisTopology = z.infer<typeof AnalysisTopology>;

export const TopologyDecisionInput = z.strictObject({
  version: Version,
  /** A comment changes no state. */
  action: z.enum(['CONFIRM', 'REJECT', 'EDIT', 'COMMENT']),
  comment: reason,
  /** Only what was changed. */
  fields: FieldValues,
});
export type TopologyDecisionInput = z.infer<typeof TopologyDecisionInput>;
