import { z } from 'zod';
import { FieldValues } from './editing.ts';
import type { IMPORT_ENTRY_STATES } from './enumerations.ts';
import { listOf, trimmedText, uuid, Version } from './fields.ts';
import { ImportEntry } from './importEntries.ts';
import { PageRect } from './pageGeometry.ts';

export const ANALYSIS_STATES = [
  'QUEUED',
  'RUNNING',
  'REVIEW_REQUIRED',
  'COMPLETED',
  'FAILED',
  'CANCELLED',
] as const;

const counts = z.record(z.string(), z.number());

/** One reading of a document by the server. */
export const AnalysisJob = z.object({
  id: uuid,
  version: Version,
  createdAt: z.string(),
  algorithmVersion: z.string(),
  state: z.enum(ANALYSIS_STATES),
  /** A code of the catalogue. */
  stage: z.string(),
  /** In percent. */
  progress: z.number(),
  processedPages: z.number(),
  objectCount: z.number(),
  conflictCount: z.number(),
  reviewCount: z.number(),
  errorCode: z.string().nullish(),
  cancelRequested: z.boolean(),
  summary: z
    .object({
      /** Whether the document's format is known. */
      compatibility: z
        .object({
          handlerId: z.string(),
          handlerVersion: z.string(),
          status: z.enum(['SUPPORTED', 'PARTIALLY_SUPPORTED', 'UNSUPPORTED']),
          missing: z.array(z.string()),
        })
        .nullish(),
      topologyCounts: counts.nullish(),
      /** Of entries, by kind. */
      counts: counts.nullish(),
      warnings: z
        .array(z.string().or(z.object({ pageNumber: z.number().nullish(), code: z.string() })))
        .nullish(),
    })
    .nullish(),
});
export type AnalysisJob = z.infer<typeof AnalysisJob>;
/** The newest first. */
export const AnalysisJobPage = listOf(AnalysisJob);
export type AnalysisJobPage = z.infer<typeof AnalysisJobPage>;

export const AnalysisInput = z.strictObject({
  /** Of the document. */
  version: Version,
  /** Whether text that can't be read is recognised by its looks. */
  ocr: z.boolean(),
});
export type AnalysisInput = z.infer<typeof AnalysisInput>;

export const AnalysisStarted = z.object({ id: uuid });

/** Where in the document a field of an entry was read. */
export const FieldEvidence = z.object({
  id: uuid,
  entryId: uuid,
  regionId: uuid,
  fieldCode: z.string(),
  /** An object tells of a relationship. */
  normalized: z.unknown(),
  rawText: z.string(),
  method: z.enum(['EMBEDDED', 'OCR', 'GEOMETRY', 'MIXED']),
  source: z.object({ pageNumber: z.number(), rectangle: PageRect }),
});
export type FieldEvidence = z.infer<typeof FieldEvidence>;
export const FieldEvidencePage = listOf(FieldEvidence);

export const PROPOSED_EDGE_STATES = [
  'NEW',
  'CONFIRMED',
  'REJECTED',
  'CONFLICT',
] as const satisfies readonly (typeof IMPORT_ENTRY_STATES)[number][];

/** A connection that a run proposes between two of its entries. */
export const ProposedEdge = z.object({
  id: uuid,
  version: Version,
  relationType: z.string(),
  sourceEntryId: uuid.nullable(),
  targetEntryId: uuid.nullable(),
  sourceEntry: ImportEntry.nullish(),
  targetEntry: ImportEntry.nullish(),
  status: z.enum(PROPOSED_EDGE_STATES),
  reason: z.string(),
  data: z.object({ regionId: uuid, pageNumber: z.number(), rectangle: PageRect }),
});
export type ProposedEdge = z.infer<typeof ProposedEdge>;
export const ProposedEdgePage = listOf(ProposedEdge);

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

/** An object or a connection that a run derives from a document. A node has a `kind`, a connection a `type`. */
export const TopologyItem = z.object({
  id: uuid,
  key: z.string(),
  version: Version,
  kind: z.string().nullish(),
  type: z.string().nullish(),
  category: z.enum(TOPOLOGY_CATEGORIES),
  status: z.enum(['CONFIRMED', 'REJECTED', 'NEW']).nullish(),
  reason: z.string().nullish(),
  fields: FieldValues,
  /** The last one that somebody took by hand. */
  decision: z.object({ fields: FieldValues, comment: z.string() }).nullish(),
  /** What the form begins with. */
  reviewFields: FieldValues.nullish(),
  /** A newer run says something else than the decision. */
  manualNotice: z.boolean().nullish(),
  sources: z
    .array(
      z.object({
        rawText: z.string(),
        reason: z.string().nullish(),
        pageNumber: z.number(),
        rectangle: PageRect,
      }),
    )
    .default([]),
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
  id: uuid,
  key: z.string(),
  kind: z.string(),
  fields: FieldValues,
  get children() {
    return z.array(TopologyBranch);
  },
});

export const AnalysisTopology = listOf(TopologyItem).extend({
  statistics: z.object({
    nodes: z.number(),
    edges: z.number(),
    exact: z.number(),
    review: z.number(),
    conflict: z.number(),
    confirmed: z.number(),
  }),
  tree: z.array(TopologyBranch),
  /** Only with the EVS. */
  quality: z
    .object({
      evsNumbers: z.object({
        status: z.string(),
        detectedCount: z.number(),
        referenceCount: z.number(),
        tp: z.number(),
        fp: z.number(),
        fn: z.number(),
      }),
      evsCableReferences: z.object({ unconfirmedPhysicalBindings: z.number() }),
    })
    .nullish(),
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
