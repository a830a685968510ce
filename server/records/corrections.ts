import type { ProposalCategory } from '../../src/core/contracts/documentPlanning.ts';
import type { FieldValues, SpliceProposalState } from '../../src/core/contracts/editing.ts';
import type { EntityKind } from '../../src/core/contracts/enumerations.ts';
import type { ErrorReport, ErrorReportStatus } from '../../src/core/contracts/errorReports.ts';
import type {
  TechnicalChange,
  TechnicalChangeState,
  TopologyInput,
} from '../../src/core/contracts/technicalChanges.ts';

/** What the source documents said before somebody corrected it, by field. */
export interface SourceCorrectionRecord {
  readonly original: FieldValues;
}

/** Its id is also that of the entry in the history that tells of it. */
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
  /** Places in the documents that it was read from, beside those that name it themselves. */
  readonly regionIds: readonly string[];
  /** The EVS that the documents name for the fibres; that proves no position. */
  readonly plannedEvsNumber: number | null;
  /** Nobody should decide before somebody has looked there. */
  needsSiteReview: boolean;
  /** What it was judged when it was settled. An open one is judged by its plan as that is now. */
  settledCategory: ProposalCategory | null;
  /** The splice or the reserve that it has become. */
  resultId: string | null;
}

/** A place at a POP that the documents suggest for a tube. Often they only name the EVS. */
export interface EvsProposalRecord extends SuggestionRecord {
  readonly kind: 'EVS';
  evsNumber: number;
  cassetteNumber: number | null;
  positionCode: 'A' | 'B' | null;
}

/** Another tube at a closure that they suggest for it. */
export interface PairProposalRecord extends SuggestionRecord {
  readonly kind: 'PAIR';
  targetTubeId: string;
}

/** A tube that stays unused for now. */
export interface ReserveProposalRecord extends SuggestionRecord {
  readonly kind: 'RESERVE';
}

export type ProposalRecord = EvsProposalRecord | PairProposalRecord | ReserveProposalRecord;

/** Another run for a cable, until the drafts of all affected plans are applied together. */
export interface TechnicalChangeRecord {
  readonly id: string;
  readonly createdAt: string;
  readonly cableId: string;
  /** The cable that takes its place, unless the same one gets other ends. */
  readonly replacementId: string | null;
  /** The ducts that its ends lay in when the change was prepared. */
  readonly formerDucts: readonly [a: string | null, b: string | null];
  /** How the cable was called when the change was prepared. */
  readonly connection: TechnicalChange['connection'];
  /** What was asked for, as it was confirmed. */
  readonly input: TopologyInput;
  /** Of the draft revisions. */
  readonly planIds: string[];
  version: number;
  state: TechnicalChangeState;
}
