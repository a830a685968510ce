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
import { PROPOSAL_KINDS } from './documentPlanning.ts';
import { type PlanCableRole, PositionCode, type SplicePlanStatus } from './enumerations.ts';
import { reason, uuid } from './fields.ts';
import type { EVS_POSITION_STATES } from './planning.ts';
import { TopologyItem } from './recognition.ts';
import { shownPage, shownRectangle } from './sourceRegions.ts';

const maybeNumber = looseNullish(z.number());
const words = looseNullish(z.string());
const planStatus = anyCode<SplicePlanStatus>().catch('DRAFT');

export const AuditSummary = z.object({
  /** Number of objects by kind. */
  inventory: z.record(z.string(), numberOrZero).catch({}),
  reserves: numberOrZero,
  /** Counts of imported cables. */
  physical: partOrEmpty({ total: maybeNumber, unknownEndCables: maybeNumber }),
  uniqueCandidatePairs: numberOrZero,
  evsPositions: partOrEmpty({
    unknown: maybeNumber,
    free: maybeNumber,
    reserved: maybeNumber,
    occupied: maybeNumber,
    conflict: maybeNumber,
  }),
  /** One entry for each plan status. */
  assignments: listOrEmpty(z.object({ status: planStatus, total: numberOrZero, completed: numberOrZero })),
});
export type AuditSummary = z.infer<typeof AuditSummary>;

const auditedCable = z.object({
  id: z.string(),
  cableDesignation: looseNullable(z.string()),
  lineIdentifier: stringOrEmpty,
  rezizCount: looseNullable(z.number()),
  ends: listOrEmpty(z.unknown()),
  _count: partOrEmpty({ tubes: numberOrZero }),
  continuitySources: listOrEmpty(z.unknown()),
  continuityTargets: listOrEmpty(z.unknown()),
});

/** An object with its cables, plans and proposals, as far as they are proven. */
export const InventoryItem = z.object({
  id: z.string(),
  designation: words,
  number: looseNullish(z.string().or(z.number())),
  cableDesignation: words,
  schacht: looseNullish(z.object({ number: stringOrEmpty })),
  address: words,
  popId: words,
  reserves: numberOrZero,
  unknownPhysicalLinks: numberOrZero,
  /** Whether the server has omitted part of the data. */
  truncated: flagOrFalse,
  cables: listOrEmpty(auditedCable),
  mainCables: z.array(auditedCable).nullish(),
  generationDiagnostics: listOrEmpty(z.unknown()),
  muffen: z.array(z.object({ id: z.string(), designation: stringOrEmpty })).nullish(),
  /** EVS numbers that plans mention. They don't prove any position. */
  plannedEvs: z.array(z.number()).nullish(),
  proposals: listOrEmpty(
    z.object({
      proposalKind: z.enum(PROPOSAL_KINDS).catch('RESERVE'),
      state: stringOrEmpty,
      reviewCategory: stringOrEmpty,
      _count: numberOrZero,
    }),
  ),
  plans: listOrEmpty(
    z.object({
      id: stringOrEmpty,
      status: planStatus,
      cables: listOrEmpty(
        z.object({ connectionId: stringOrEmpty, role: looseNullish(anyCode<PlanCableRole>()) }),
      ),
    }),
  ),
  assignments: listOrEmpty(z.object({ planId: stringOrEmpty, _count: numberOrZero })),
  occupancyConfirmedAt: words,
  evsAudit: z
    .object({
      numberVerified: flagOrFalse,
      linksVerified: maybeNumber,
      linkCandidates: maybeNumber,
      positionsVerified: maybeNumber,
      positions: listOrEmpty(
        z.object({
          id: stringOrEmpty,
          cassetteNumber: numberOrZero,
          code: PositionCode,
          state: anyCode<(typeof EVS_POSITION_STATES)[number]>().catch('UNKNOWN'),
        }),
      ),
    })
    .nullish(),
});
export type InventoryItem = z.infer<typeof InventoryItem>;
export const InventoryPage = shownPageOf(InventoryItem);

/** The part of the network that a batch covers: the whole project, or the surroundings of one object. */
export const AUDIT_SCOPES = ['Project', 'Schacht', 'Muffe', 'Kvz', 'Pop', 'CableConnection'] as const;
export type AuditScope = (typeof AUDIT_SCOPES)[number];

export const AuditBatchInput = z.strictObject({
  applicationId: uuid,
  scope: z.strictObject({ kind: z.enum(AUDIT_SCOPES), id: uuid.optional() }),
  reason,
});
export type AuditBatchInput = z.infer<typeof AuditBatchInput>;

/** A batch that creates proposals for many closures and POPs, one after the other. */
export const AuditBatch = z.object({
  batchId: z.string(),
  status: anyCode<'READY' | 'CANCELLED' | 'COMPLETED'>().catch('READY'),
  /** Number of closures and POPs that have been processed. */
  cursor: numberOrZero,
  total: numberOrZero,
  created: numberOrZero,
  reused: numberOrZero,
  /** Whether the data that the batch is based on has changed. */
  stale: flagOrFalse,
  /** Must be sent back unchanged with the next step. */
  checkpoint: anything,
  next: looseNullish(
    z.object({
      ownerType: stringOrEmpty,
      ownerId: stringOrEmpty,
      candidates: numberOrZero,
      review: numberOrZero,
      unresolved: numberOrZero,
      requiresRevision: flagOrFalse,
    }),
  ),
});
export type AuditBatch = z.infer<typeof AuditBatch>;

export const AuditStepInput = z.strictObject({
  checkpoint: anything,
  action: z.enum(['APPLY_NEXT', 'CANCEL']),
});
export type AuditStepInput = z.infer<typeof AuditStepInput>;

export const FINDING_KINDS = ['conflicts', 'missing', 'open'] as const;
export type FindingKind = (typeof FINDING_KINDS)[number];

const place = z.object({ pageNumber: shownPage, rectangle: partOrEmpty(shownRectangle) });
const reading = partOrEmpty({ value: anything, source: looseNullish(place) });

type Priority = 'BLOCKER' | 'HIGH' | 'MEDIUM' | 'LOW';
type EvidenceClass = 'PHYSICAL_CONNECTION' | 'GRAPHICAL_PROXIMITY' | 'PLANNED_CONNECTION' | 'UNRESOLVED';

/** An item of an analysis that needs a user's decision. */
export const AuditFinding = TopologyItem.pick({
  id: true,
  version: true,
  type: true,
  category: true,
  status: true,
  fields: true,
}).extend({
  jobId: stringOrEmpty,
  documentId: stringOrEmpty,
  priority: anyCode<Priority>().catch('LOW'),
  evidenceClass: anyCode<EvidenceClass>().catch('UNRESOLVED'),
  sourceCable: words,
  targetCable: words,
  resolution: looseNullish(z.object({ documentStatus: stringOrEmpty })),
  /** Codes of the evidence that is missing. */
  missing: listOrEmpty(stringOrEmpty),
  /**
   * The values from the text (A) and from the drawing (B). If they are malformed, the whole finding is skipped,
   * since users must not decide without seeing both.
   */
  conflictEvidence: z.object({ valueA: reading, valueB: reading }).nullish(),
  sources: listOrEmpty(place),
});
export type AuditFinding = z.infer<typeof AuditFinding>;
export const AuditFindingPage = shownPageOf(AuditFinding);
