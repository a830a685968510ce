import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type {
  CompletionSource,
  PlanCableRole,
  SplicePlanStatus,
} from '../../src/core/contracts/enumerations.ts';
import type { PopAssignmentInput } from '../../src/core/contracts/planning.ts';

/** One revision of a splice plan. The approved one is the one in force; an owner has at most one. */
export interface PlanRecord {
  readonly id: string;
  readonly ownerKind: 'Muffe' | 'Pop';
  readonly ownerId: string;
  readonly revision: number;
  readonly createdAt: string;
  replacesPlanId: string | null;
  status: SplicePlanStatus;
  /** Rises with every write on the draft, whatever it changes. */
  version: number;
  distributionConfirmed: boolean;
  note: string | null;
  approvedAt: string | null;
  updatedAt: string;
  /** Those that ended at the owner when it was begun, also the ones that it leaves out. */
  knownCableIds: readonly string[];
  cables: PlanCableRecord[];
  assignments: AssignmentRecord[];
  reserves: ReserveRecord[];
  /** Of the change that replaces all affected plans together. */
  technicalChangeId: string | null;
  /** What the approved plan counts on changes together with the approval of this draft. */
  pendingCorrection: PendingCorrectionRecord | null;
}

export type PlanOwner = Pick<PlanRecord, 'ownerKind' | 'ownerId'>;

export interface PendingCorrectionRecord {
  readonly kind: 'Evs' | 'Muffe';
  readonly objectId: string;
  readonly changes: FieldValues;
  readonly before: FieldValues;
  /** The values before are those of the source documents. */
  readonly isSourceCorrection: boolean;
}

export interface PlanCableRecord {
  readonly cableId: string;
  /** Only in a plan of a Muffe. */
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
  /** Where at a POP it was read. */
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
  /** The splice of an earlier revision whose completion was carried over. */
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
  /** The EVS that the tube is kept for. */
  evsNumber: number | null;
  /** Only stands in for a decision, and gives way to any: its cable is new in the draft of a technical change. */
  isStandIn?: boolean;
}
