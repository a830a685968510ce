import type { ProposalCategory } from '../../src/core/contracts/documentPlanning.ts';
import type { FieldValues, SpliceProposalState } from '../../src/core/contracts/editing.ts';
import type { EntityKind } from '../../src/core/contracts/enumerations.ts';
import type { ErrorReport, ErrorReportStatus } from '../../src/core/contracts/errorReports.ts';
import type {
  TechnicalChange,
  TechnicalChangeState,
  TopologyInput,
} from '../../src/core/contracts/technicalChanges.ts';

/** The original values of corrected fields, as in the source documents. */
export interface SourceCorrectionRecord {
  readonly original: FieldValues;
}

/** Has the same id as the history entry that reports the error. */
export interface ErrorReportRecord {
  readonly id: string;
  readonly kind: EntityKind;
  readonly objectId: string;
  readonly authorId: string;
  readonly createdAt: string;
  readonly changes: ErrorReport['changes'];
  version: number;
  status: ErrorReportStatus;
  statusNote: string | null;
}

interface SuggestionRecord {
  readonly id: string;
  readonly planId: string;
  readonly sourceKey: string | null;
  version: number;
  state: SpliceProposalState;
  sourceTubeId: string;
  /** Regions that the proposal was read from. Other regions refer to the proposal in their `origin`. */
  readonly regionIds: readonly string[];
  /** The EVS that the documents name for these fibres. It doesn't prove a position. */
  readonly plannedEvsNumber: number | null;
  /** Whether a check on site was requested. The proposal then counts as needing a review. */
  needsSiteReview: boolean;
  /** Category at the time of the decision. Null while the proposal is open: the current plan decides. */
  settledCategory: ProposalCategory | null;
  /** Id of the splice or reserve that was created from the proposal. */
  resultId: string | null;
}

/** An EVS position that the documents suggest for a tube of a POP. Often they name only the EVS. */
export interface EvsProposalRecord extends SuggestionRecord {
  readonly kind: 'EVS';
  evsNumber: number;
  cassetteNumber: number | null;
  positionCode: 'A' | 'B' | null;
}

/** A splice between two tubes of a closure that the documents suggest. */
export interface PairProposalRecord extends SuggestionRecord {
  readonly kind: 'PAIR';
  targetTubeId: string;
}

/** A tube that the documents suggest to keep as a reserve. */
export interface ReserveProposalRecord extends SuggestionRecord {
  readonly kind: 'RESERVE';
}

export type ProposalRecord = EvsProposalRecord | PairProposalRecord | ReserveProposalRecord;

/** New ends for a cable, or a replacement. Takes effect together with the drafts of all affected plans. */
export interface TechnicalChangeRecord {
  readonly id: string;
  readonly createdAt: string;
  readonly cableId: string;
  /** The new cable, or null if the existing cable only gets other ends. */
  readonly replacementId: string | null;
  /** The ducts at the cable's ends when the change was prepared. */
  readonly formerDucts: readonly [a: string | null, b: string | null];
  /** The cable's names when the change was prepared. */
  readonly connection: TechnicalChange['connection'];
  /** The request that the user confirmed. */
  readonly input: TopologyInput;
  /** Ids of the draft revisions that take effect with the change. */
  readonly planIds: string[];
  version: number;
  state: TechnicalChangeState;
}
