import { z } from 'zod';
import { PROPOSAL_KINDS } from './documentPlanning.ts';
import { PlanCableRole, PositionCode, SplicePlanStatus } from './enumerations.ts';
import { listOf, trimmedText, uuid } from './fields.ts';
import { PageRect } from './pageGeometry.ts';
import { EVS_POSITION_STATES } from './planning.ts';
import { TopologyItem } from './recognition.ts';

export const AuditSummary = z.object({
  /** Objects by kind. */
  inventory: z.record(z.string(), z.number()),
  reserves: z.number(),
  /** Of imported cables. */
  physical: z.object({ total: z.number().nullish(), unknownEndCables: z.number().nullish() }),
  uniqueCandidatePairs: z.number(),
  evsPositions: z.object({
    unknown: z.number().nullish(),
    free: z.number().nullish(),
    reserved: z.number().nullish(),
    occupied: z.number().nullish(),
    conflict: z.number().nullish(),
  }),
  /** Of each plan status. */
  assignments: z.array(z.object({ status: SplicePlanStatus, total: z.number(), completed: z.number() })),
});
export type AuditSummary = z.infer<typeof AuditSummary>;

const continuities = { continuitySources: z.array(z.unknown()), continuityTargets: z.array(z.unknown()) };

const auditedCable = z.object({
  id: uuid,
  cableDesignation: z.string().nullable(),
  lineIdentifier: z.string(),
  rezizCount: z.number().nullable(),
  ends: z.array(z.unknown()),
  _count: z.object({ tubes: z.number() }),
  ...continuities,
});

/** An object with everything that hangs on it, as far as it is proven. */
export const InventoryItem = z.object({
  id: uuid,
  designation: z.string().nullish(),
  number: z.string().or(z.number()).nullish(),
  cableDesignation: z.string().nullish(),
  schacht: z.object({ number: z.string() }).nullish(),
  address: z.string().nullish(),
  popId: uuid.nullish(),
  reserves: z.number(),
  unknownPhysicalLinks: z.number(),
  /** There is more than the server has told. */
  truncated: z.boolean(),
  cables: z.array(auditedCable),
  mainCables: z.array(auditedCable).nullish(),
  generationDiagnostics: z.array(z.unknown()),
  muffen: z.array(z.object({ id: uuid, designation: z.string() })).nullish(),
  /** Numbers that plans name; no proof of a position. */
  plannedEvs: z.array(z.number()).nullish(),
  proposals: z.array(
    z.object({
      proposalKind: z.enum(PROPOSAL_KINDS),
      state: z.string(),
      reviewCategory: z.string(),
      _count: z.number(),
    }),
  ),
  plans: z.array(
    z.object({
      id: uuid,
      status: SplicePlanStatus,
      cables: z.array(z.object({ connectionId: uuid, role: PlanCableRole.nullish() })),
    }),
  ),
  assignments: z.array(z.object({ planId: uuid, _count: z.number() })),
  occupancyConfirmedAt: z.string().nullish(),
  evsAudit: z
    .object({
      numberVerified: z.boolean(),
      linksVerified: z.number().nullish(),
      linkCandidates: z.number().nullish(),
      positionsVerified: z.number().nullish(),
      positions: z.array(
        z.object({
          id: uuid,
          cassetteNumber: z.number(),
          code: PositionCode,
          state: z.enum(EVS_POSITION_STATES),
        }),
      ),
    })
    .nullish(),
});
export type InventoryItem = z.infer<typeof InventoryItem>;
export const InventoryPage = listOf(InventoryItem);

/** In a whole project, or around one object of it. */
export const AUDIT_SCOPES = ['Project', 'Schacht', 'Muffe', 'Kvz', 'Pop', 'CableConnection'] as const;
export type AuditScope = (typeof AUDIT_SCOPES)[number];

const reason = trimmedText(3, 4000);

export const AuditBatchInput = z.strictObject({
  applicationId: uuid,
  scope: z.strictObject({ kind: z.enum(AUDIT_SCOPES), id: uuid.optional() }),
  reason,
});
export type AuditBatchInput = z.infer<typeof AuditBatchInput>;

/** Proposals for many closures and POPs, one after the other. */
export const AuditBatch = z.object({
  batchId: uuid,
  status: z.enum(['READY', 'CANCELLED', 'COMPLETED']),
  /** How many owners are done. */
  cursor: z.number(),
  total: z.number(),
  created: z.number(),
  reused: z.number(),
  /** What it was prepared from has changed. */
  stale: z.boolean(),
  /** Goes back unchanged with the next step. */
  checkpoint: z.unknown(),
  next: z
    .object({
      ownerType: z.string(),
      ownerId: uuid,
      candidates: z.number(),
      review: z.number(),
      unresolved: z.number(),
      requiresRevision: z.boolean(),
    })
    .nullish(),
});
export type AuditBatch = z.infer<typeof AuditBatch>;

export const AuditStepInput = z.strictObject({
  checkpoint: z.unknown(),
  action: z.enum(['APPLY_NEXT', 'CANCEL']),
});
export type AuditStepInput = z.infer<typeof AuditStepInput>;

export const FINDING_KINDS = ['conflicts', 'missing', 'open'] as const;
export type FindingKind = (typeof FINDING_KINDS)[number];

const place = z.object({ pageNumber: z.number(), rectangle: PageRect });
const reading = z.object({ value: z.unknown(), source: place.nullish() });

/** Something in a run's topology that waits for somebody. */
export const AuditFinding = TopologyItem.pick({
  id: true,
  version: true,
  type: true,
  category: true,
  status: true,
  fields: true,
}).extend({
  jobId: uuid,
  documentId: uuid,
  priority: z.enum(['BLOCKER', 'HIGH', 'MEDIUM', 'LOW']),
  evidenceClass: z.enum(['PHYSICAL_CONNECTION', 'GRAPHICAL_PROXIMITY', 'PLANNED_CONNECTION', 'UNRESOLVED']),
  sourceCable: z.string().nullish(),
  targetCable: z.string().nullish(),
  resolution: z.object({ documentStatus: z.string() }).nullish(),
  /** Codes of the proof that is missing. */
  missing: z.array(z.string()),
  /** What the text and what the drawing says. */
  conflictEvidence: z.object({ valueA: reading, valueB: reading }).nullish(),
  sources: z.array(place),
});
export type AuditFinding = z.infer<typeof AuditFinding>;
export const AuditFindingPage = listOf(AuditFinding);
