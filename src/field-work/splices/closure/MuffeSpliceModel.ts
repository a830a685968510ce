import type { WorkAssignment } from '../../../core/contracts/work.ts';
import type { CableColorStyle } from '../../../core/display/cableColors.ts';
import type { TubeWord } from '../../../core/display/nameTube.ts';

/** The splices of one closure as they are drawn, all in the order in which a crew works through them. */
export interface MuffeSpliceModel {
  readonly muffeLabel: string;
  readonly shaftAddress: string;
  readonly planStatus: PlanStatus;
  /** False for a package from before plans were packaged. */
  readonly reservesAvailable: boolean;
  /** The package says too little for a drawing. */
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
  /** Otherwise the label only says that it is a cable, or which of its twins. */
  readonly isNamed: boolean;
  /** The cabinet that it reaches; null for none. */
  readonly kvzId: string | null;
  /** What is at its other end. */
  readonly peerId?: string;
  readonly peerLabel: string;
  readonly peerAddress: string;
  readonly peerType: 'KVZ' | 'POP' | 'MUFFE' | 'UNKNOWN';
  readonly role: 'INCOMING' | 'OUTGOING' | 'UNKNOWN';
  readonly color?: CableColorStyle;
  readonly rezizCount?: number;
}

/** One splice. The same object for as long as nothing about it has changed. */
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
  /** The server doesn't know yet. */
  readonly localPending: boolean;
  /** The queue's entry that marks it as done, while that is on its way. */
  readonly waitingOperationId?: string;
  readonly blockedReason?: string;
  readonly raw: WorkAssignment;
}

/** A cable with the splices that begin on it. */
export interface CableGroup {
  readonly cable: SpliceCable;
  readonly assignments: readonly SpliceRow[];
}

/** The splices that come from one cable, among those of a destination. */
export interface SourceGroup {
  /** None when the cable isn't at the closure. */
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

/** Where splices lead: a cabinet with all its cables, or a single cable. */
export interface DestinationCard {
  readonly id: string;
  readonly title: string;
  readonly address: string;
  readonly cables: readonly OutgoingGroup[];
  readonly primaryCable: SpliceCable;
  readonly assignments: readonly SpliceRow[];
}

/** The tubes of a cable that the plan leaves in reserve. */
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
  /** None when the package doesn't know. */
  readonly reserveCount?: number;
}
