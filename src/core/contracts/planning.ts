import { z } from 'zod';
import {
  anyCode,
  flagOrFalse,
  listOrEmpty,
  looseNullable,
  numberOrZero,
  partOrEmpty,
  stringOrEmpty,
} from './answerFields.ts';
import type { SpliceProposalState } from './editing.ts';
import { PlanCableRole, PositionCode, type SplicePlanStatus } from './enumerations.ts';
import { note, pageOf, reachedPoint, reason, trimmedText, uuid, Version } from './fields.ts';

/** A revision of a splice plan, in the list of its closure or POP. */
export const PlanRevision = z.object({
  id: uuid,
  revision: z.number(),
  status: anyCode<SplicePlanStatus>(),
  active: z.boolean(),
});
export type PlanRevision = z.infer<typeof PlanRevision>;
export const PlanRevisionPage = pageOf(PlanRevision);
export type PlanRevisionPage = z.infer<typeof PlanRevisionPage>;

export const PlanWithdrawInput = z.strictObject({ version: Version, confirmed: z.literal(true) });
export type PlanWithdrawInput = z.infer<typeof PlanWithdrawInput>;

/** `role` is only set for the plan of a closure. */
export const PlanCableInput = z.strictObject({ version: Version, role: PlanCableRole.optional() });
export type PlanCableInput = z.infer<typeof PlanCableInput>;

const splicePlace = {
  sourceTubeId: uuid,
  evsId: uuid.nullable(),
  cassetteId: uuid.nullable(),
  positionId: uuid.nullable(),
};

export const PopAssignmentInput = z.strictObject({
  ...splicePlace,
  note: note.default(null),
  /** The document that the splice was read from. */
  source: z
    .strictObject({
      documentId: uuid.nullable(),
      page: z.int().min(1).max(1_000_000).nullable(),
      reference: trimmedText(0, 1000).nullable(),
      revisionId: uuid.nullable(),
    })
    .nullable()
    .default(null),
});
export type PopAssignmentInput = z.infer<typeof PopAssignmentInput>;

const popBatch = { version: Version, requestId: uuid, deriveDependencies: z.boolean().optional() };

export const PopAssignmentBatchInput = z.strictObject({
  ...popBatch,
  assignments: z.array(PopAssignmentInput).min(1).max(2048),
  /** The server refuses the splices if one of these EVS has changed since the user saw it. */
  expectedEvsVersions: z.array(z.strictObject({ evsId: uuid, version: Version })).optional(),
});
export type PopAssignmentBatchInput = z.infer<typeof PopAssignmentBatchInput>;

/** A shorter form of `PopAssignmentBatchInput`, for splices without a note and a source. */
export const PopAssignmentRowsInput = z.strictObject({
  ...popBatch,
  rows: z
    .array(z.tuple([uuid, uuid.nullable(), uuid.nullable(), uuid.nullable()]))
    .min(1)
    .max(2048),
});
export type PopAssignmentRowsInput = z.infer<typeof PopAssignmentRowsInput>;

/** `version` is the version of the plan. */
export const KvzReadyInput = z.strictObject({ version: Version, requiresKvzReady: z.boolean() });
export type KvzReadyInput = z.infer<typeof KvzReadyInput>;

/** The cables of a closure or POP with all their tubes, and how the plan uses them. */
export const PlanningContext = z.object({
  plan: z.object({ status: anyCode<SplicePlanStatus>(), version: Version.default(0) }),
  cables: listOrEmpty(
    z.object({
      id: uuid,
      cableDesignation: looseNullable(z.string()),
      lineIdentifier: stringOrEmpty,
      kvzId: reachedPoint,
      popId: reachedPoint,
      tubes: listOrEmpty(z.object({ id: uuid, number: z.number(), rezizCount: numberOrZero })),
    }),
  ),
  /** Only contains the cables that the plan includes. */
  roles: listOrEmpty(z.object({ connectionId: uuid, role: anyCode<PlanCableRole>().nullish() })),
  reserves: listOrEmpty(z.object({ tubeId: uuid })),
});
export type PlanningContext = z.infer<typeof PlanningContext>;

export const EVS_POSITION_STATES = ['FREE', 'OCCUPIED', 'RESERVED', 'CONFLICT', 'UNKNOWN'] as const;

/** An EVS with the states of its positions. They are unknown until a user has confirmed the occupancy. */
export const PlanningEvs = z.object({
  id: uuid,
  number: z.number(),
  version: Version.default(0),
  occupancyConfirmedAt: looseNullable(z.string()),
  positions: z.array(
    z.object({
      id: uuid,
      cassetteId: uuid,
      cassetteNumber: z.number(),
      code: PositionCode,
      /** First and last fibre number within the cassette. */
      cassetteRezizRange: z.tuple([z.number(), z.number()]),
      state: anyCode<(typeof EVS_POSITION_STATES)[number]>(),
    }),
  ),
});
export type PlanningEvs = z.infer<typeof PlanningEvs>;
export const PlanningEvsList = z.object({ items: z.array(PlanningEvs) });

export const OccupancyInput = z.strictObject({ version: Version, confirmed: z.literal(true), reason });
export type OccupancyInput = z.infer<typeof OccupancyInput>;

/** Two tubes that should be spliced according to the source documents. */
export const PairProposal = z.object({
  id: uuid,
  version: Version,
  proposalKind: z.literal('PAIR'),
  sourceLabel: z.string(),
  targetLabel: z.string(),
  state: anyCode<SpliceProposalState>(),
  conflicts: z.array(z.string()),
});
export type PairProposal = z.infer<typeof PairProposal>;
export const PairProposalPage = pageOf(PairProposal);

export const PairReviewInput = z.strictObject({
  /** Version of the proposal. */
  version: Version,
  planVersion: Version,
  action: z.enum(['CONFIRM', 'DISMISS']),
  reason,
});
export type PairReviewInput = z.infer<typeof PairReviewInput>;

const allocatedTube = z.object({ tubeId: uuid, number: z.number() });

/** The reserves in a closure's approved plan that can supply a new cabinet behind it. */
export const ReserveAllocation = z.object({
  projectVersion: Version,
  planVersion: Version,
  kvz: partOrEmpty({ number: stringOrEmpty, address: looseNullable(z.string()) }),
  muffe: partOrEmpty({ designation: stringOrEmpty }),
  targetCable: z.object({
    designation: stringOrEmpty,
    rezizCount: looseNullable(z.number()),
    tubes: listOrEmpty(allocatedTube),
  }),
  sourceCables: listOrEmpty(
    z.object({
      id: uuid,
      designation: stringOrEmpty,
      rezizCount: looseNullable(z.number()),
      reserves: listOrEmpty(allocatedTube),
    }),
  ),
  /** The splices that already lead to this cabinet. */
  currentAssignments: listOrEmpty(
    z.object({
      assignmentId: uuid,
      sourceCable: stringOrEmpty,
      hkBd: z.number(),
      bd: z.number(),
      started: flagOrFalse,
      completed: flagOrFalse,
    }),
  ),
});
export type ReserveAllocation = z.infer<typeof ReserveAllocation>;

const allocationStep = {
  kvzId: uuid,
  targetConnectionId: uuid,
  projectVersion: Version,
  planVersion: Version,
  requestId: uuid,
  reason,
};
const token = z.string();

export const AllocationInput = z.strictObject({
  ...allocationStep,
  pairs: z
    .array(z.strictObject({ sourceTubeId: uuid, targetTubeId: uuid }))
    .min(1)
    .max(2048),
});
export type AllocationInput = z.infer<typeof AllocationInput>;
export const AllocationConfirmInput = AllocationInput.extend({ token });
export type AllocationConfirmInput = z.infer<typeof AllocationConfirmInput>;

export const ReleaseInput = z.strictObject({ ...allocationStep, assignmentId: uuid });
export type ReleaseInput = z.infer<typeof ReleaseInput>;
export const ReleaseConfirmInput = ReleaseInput.extend({ token });
export type ReleaseConfirmInput = z.infer<typeof ReleaseConfirmInput>;

const allocatedPair = {
  sourceCable: stringOrEmpty,
  hkBd: z.number(),
  targetCable: stringOrEmpty,
  bd: z.number(),
  kvz: stringOrEmpty,
};

export const AllocationPreview = z.object({
  token,
  /** Number of the plan revision that the allocation would create. */
  planRevision: z.number(),
  proposed: z.array(z.object(allocatedPair)),
  remainingReserves: z.number(),
});
export type AllocationPreview = z.infer<typeof AllocationPreview>;

export const ReleasePreview = z.object({ token, ...allocatedPair });
export type ReleasePreview = z.infer<typeof ReleasePreview>;
