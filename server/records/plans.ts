import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type {
  CompletionSource,
  PlanCableRole,
  SplicePlanStatus,
} from '../../src/core/contracts/enumerations.ts';
import type { PopAssignmentInput } from '../../src/core/contracts/planning.ts';

/** One revision of a splice plan. The approved revision is in force; each owner has at most one. */
export interface PlanRecord {
  readonly id: string;
  readonly ownerKind: 'Muffe' | 'Pop';
  readonly ownerId: string;
  readonly revision: number;
  readonly createdAt: string;
  replacesPlanId: string | null;
  status: SplicePlanStatus;
  /** Incremented by every write to the draft. */
  version: number;
  distributionConfirmed: boolean;
  note: string | null;
  approvedAt: string | null;
  updatedAt: string;
  /** All cables that ended at the owner when the draft was created, including those that it doesn't use. */
  knownCableIds: readonly string[];
  cables: PlanCableRecord[];
  assignments: AssignmentRecord[];
  reserves: ReserveRecord[];
  /** The technical change whose plans take effect together. */
  technicalChangeId: string | null;
  /** A correction of a Muffe or EVS that the approved plan depends on. Applied when this draft is approved. */
  pendingCorrection: PendingCorrectionRecord | null;
}

export type PlanOwner = Pick<PlanRecord, 'ownerKind' | 'ownerId'>;

export interface PendingCorrectionRecord {
  readonly kind: 'Evs' | 'Muffe';
  readonly objectId: string;
  readonly changes: FieldValues;
  readonly before: FieldValues;
  /** Whether the values in `before` come from the source documents. */
  readonly isSourceCorrection: boolean;
}

export interface PlanCableRecord {
  readonly cableId: string;
  /** Null in the plan of a POP. */
  readonly role: PlanCableRole | null;
}

/** A tube spliced onto another tube, or at a POP onto a position of an EVS cassette. */
export interface AssignmentRecord {
  readonly id: string;
  readonly sourceTubeId: string;
  readonly targetTubeId: string | null;
  evsId: string | null;
  cassetteId: string | null;
  positionId: string | null;
  note: string | null;
  /** Where a splice of a POP was read in the documents. */
  source: PopAssignmentInput['source'];
  requiresKvzReady: boolean;
  progress: SpliceProgressRecord;
}

export interface SpliceProgressRecord {
  version: number;
  startedAt: string | null;
  completed: boolean;
  completedAt: string | null;
  updatedAt: string;
  updatedById: string | null;
  completionSource: CompletionSource;
  /** The completed splice of an earlier revision whose progress was carried over. */
  carriedFrom: {
    readonly assignmentId: string;
    readonly planId: string;
    readonly confirmedAt: string;
    readonly reason: string;
  } | null;
}

export interface ReserveRecord {
  readonly id: string;
  readonly tubeId: string;
  note: string | null;
  /** The EVS that the tube is reserved for. */
  evsNumber: number | null;
  /**
   * Whether nobody has decided on the tube yet. A technical change adds such reserves for a new cable, and any
   * decision about the tube replaces them.
   */
  isStandIn?: boolean;
}
