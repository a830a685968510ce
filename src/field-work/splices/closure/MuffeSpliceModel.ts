import type { WorkAssignment } from '../../../core/contracts/work.ts';
import type { CableColorStyle } from '../../../core/display/cableColors.ts';
import type { TubeWord } from '../../../core/display/nameTube.ts';

/**
 * The splices of one closure, prepared for display. All groups are in the order in which a crew works through them.
 */
export interface MuffeSpliceModel {
  readonly muffeLabel: string;
  readonly shaftAddress: string;
  readonly planStatus: PlanStatus;
  /** Whether the package says which tubes are kept in reserve. Older packages don't. */
  readonly reservesAvailable: boolean;
  /** Whether the package contains too little data for the diagram. */
  readonly legacyFallback: boolean;
  readonly incoming: readonly CableGroup[];
  readonly unknownCables: readonly CableGroup[];
  readonly destinationCards: readonly DestinationCard[];
  /** Splices that lead to no outgoing cable of the closure. */
  readonly unmappedAssignments: readonly SpliceRow[];
  readonly allAssignments: readonly SpliceRow[];
  readonly reserves: readonly ReserveGroup[];
  readonly summary: SpliceSummary;
}

export type PlanStatus = 'LEGACY_PACKAGE' | 'NO_PLAN' | 'NEEDS_REVIEW' | 'APPROVED';

/** One cable as seen from the closure. */
export interface SpliceCable {
  readonly id: string;
  readonly label: string;
  /** Whether the cable has a name. If not, `label` identifies it by its mark and the points that it connects. */
  readonly isNamed: boolean;
  /** The cabinet that the cable leads to; null if it leads to none. */
  readonly kvzId: string | null;
  /** The object at the cable's other end. */
  readonly peerId?: string;
  readonly peerLabel: string;
  readonly peerAddress: string;
  readonly peerType: 'KVZ' | 'POP' | 'MUFFE' | 'UNKNOWN';
  readonly role: 'INCOMING' | 'OUTGOING' | 'UNKNOWN';
  readonly color?: CableColorStyle;
  readonly rezizCount?: number;
}

/** One splice. Keeps its reference while queued changes only concern other splices. */
export interface SpliceRow {
  readonly id: string;
  readonly sourceCableId?: string;
  readonly targetCableId?: string;
  readonly sourceCableLabel: string;
  readonly targetCableLabel: string;
  readonly sourceCableColor?: CableColorStyle;
  readonly targetCableColor?: CableColorStyle;
  readonly targetPeerLabel: string;
  readonly sourceTubeNumber?: number;
  readonly targetTubeNumber?: number;
  readonly sourceTubePrefix: TubeWord;
  readonly targetTubePrefix: TubeWord;
  readonly fibers: number;
  readonly state: 'REMAINING' | 'STARTED' | 'COMPLETED' | 'BLOCKED';
  /** Whether a recorded step still waits for delivery. */
  readonly localPending: boolean;
  /** The pending operation that marks the splice as done. */
  readonly waitingOperationId?: string;
  readonly blockedReason?: string;
  readonly raw: WorkAssignment;
}

/** A cable with the splices that start on it. */
export interface CableGroup {
  readonly cable: SpliceCable;
  readonly assignments: readonly SpliceRow[];
}

/** Those splices of a destination that start on the same cable. */
export interface SourceGroup {
  /** Undefined if the cable isn't at the closure. */
  readonly sourceCable?: SpliceCable;
  readonly sourceLabel: string;
  readonly assignments: readonly SpliceRow[];
}

/** A cable with the splices that end on it. */
export interface OutgoingGroup {
  readonly cable: SpliceCable;
  readonly assignments: readonly SpliceRow[];
  readonly sourceGroups: readonly SourceGroup[];
}

/** Where splices lead: to a cabinet with all its cables, or to a single cable. */
export interface DestinationCard {
  readonly id: string;
  readonly title: string;
  readonly address: string;
  readonly cables: readonly OutgoingGroup[];
  readonly primaryCable: SpliceCable;
  readonly assignments: readonly SpliceRow[];
}

/** The tubes of a cable that the plan keeps in reserve. */
export interface ReserveGroup {
  readonly connectionId: string;
  readonly cable?: SpliceCable;
  readonly cableLabel: string;
  readonly numbers: readonly number[];
  readonly prefix: TubeWord;
}

export interface SpliceSummary {
  readonly required: number;
  readonly completed: number;
  readonly remaining: number;
  readonly blocked: number;
  readonly localPending: number;
  /** Undefined if the package doesn't contain the plan. */
  readonly reserveCount?: number;
}
