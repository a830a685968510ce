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
import { reason, uuid, Version } from './fields.ts';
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

/** An analysis of a document by the server. */
export const AnalysisJob = z.object({
  id: z.string(),
  version: numberOrZero,
  createdAt: stringOrEmpty,
  algorithmVersion: stringOrEmpty,
  state: anyCode<AnalysisState>().catch('QUEUED'),
  /** A code whose text is in the translations. */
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
      /** How well the server supports the document's format. */
      compatibility: looseNullish(
        z.object({
          handlerId: stringOrEmpty,
          handlerVersion: stringOrEmpty,
          status: anyCode<'SUPPORTED' | 'PARTIALLY_SUPPORTED' | 'UNSUPPORTED'>().catch('UNSUPPORTED'),
          missing: listOrEmpty(stringOrEmpty),
        }),
      ),
      topologyCounts: counts,
      /** Number of entries by kind. */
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
/** Newest first. */
export const AnalysisJobPage = shownPageOf(AnalysisJob);
export type AnalysisJobPage = z.infer<typeof AnalysisJobPage>;

export const AnalysisInput = z.strictObject({
  /** Version of the document. */
  version: Version,
  /** Whether to use character recognition (OCR) for text that can't be extracted. */
  ocr: z.boolean(),
});
export type AnalysisInput = z.infer<typeof AnalysisInput>;

export const AnalysisStarted = z.object({ id: z.string() });

/** The place in the document where a field of an entry was found. */
export const FieldEvidence = z.object({
  id: z.string(),
  entryId: stringOrEmpty,
  regionId: stringOrEmpty,
  fieldCode: stringOrEmpty,
  /** The value of the field. An object if the field describes a relationship. */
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

/** Null for an open end. The server may also send an empty text. */
const openEnd = looseNullable(z.string().min(1));

/** A connection between two entries that an analysis proposes. */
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

/** The fields that a reviewer can change, by the type of the connection. */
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

/**
 * An object or connection that an analysis derives from a document. Objects have a `kind`, connections have a
 * `type`.
 */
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
  /** The last decision that a user has made. */
  decision: looseNullish(z.object({ fields: FieldValues.catch({}), comment: stringOrEmpty })),
  /** Initial values of the review form. */
  reviewFields: looseNullish(FieldValues),
  /** Whether a newer analysis contradicts the user's decision. */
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

/** An object with the objects below it. */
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
  /** Only sent with the list of EVS. */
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
  /** `COMMENT` doesn't change the item's status. */
  action: z.enum(['CONFIRM', 'REJECT', 'EDIT', 'COMMENT']),
  comment: reason,
  /** Only the changed fields. */
  fields: FieldValues,
});
export type TopologyDecisionInput = z.infer<typeof TopologyDecisionInput>;
