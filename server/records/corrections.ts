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
}

/** A place at a POP that the documents suggest for a tube. */
export interface EvsProposalRecord extends SuggestionRecord {
  readonly kind: 'EVS';
  evsNumber: number;
  cassetteNumber: number;
  positionCode: 'A' | 'B';
}

/** Another tube at a closure that they suggest for it. */
export interface PairProposalRecord extends SuggestionRecord {
  readonly kind: 'PAIR';
  readonly targetTubeId: string;
}

export type ProposalRecord = EvsProposalRecord | PairProposalRecord;

/** Another run for a cable, until the drafts of all affected plans are applied together. */
export interface TechnicalChangeRecord {
  readonly id: string;
  readonly createdAt: string;
  readonly cableId: string;
  /** The cable that takes its place, unless the same one gets other ends. */
  readonly replacementId: string | null;
  /** How the cable was called when the change was prepared. */
  readonly connection: TechnicalChange['connection'];
  /** What was asked for, as it was confirmed. */
  readonly input: TopologyInput;
  /** Of the draft revisions. */
  readonly planIds: readonly string[];
  version: number;
  state: TechnicalChangeState;
}
