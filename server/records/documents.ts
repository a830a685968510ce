import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type {
  DocumentState,
  EntityKind,
  ImportEntryKind,
  ImportEntryState,
  ProposedAction,
} from '../../src/core/contracts/enumerations.ts';
import type { ApplicationAction, ApplicationKind } from '../../src/core/contracts/importApplication.ts';
import type { ImportEntry, RecognitionCategory } from '../../src/core/contracts/importEntries.ts';
import type { Rectangle } from '../../src/core/contracts/pageGeometry.ts';
import type { AuditBatch } from '../../src/core/contracts/projectAudit.ts';
import type { FieldEvidence, ProposedEdge, TopologyItem } from '../../src/core/contracts/recognition.ts';
import type { ReferenceList, ReferenceRecord } from '../../src/core/contracts/referenceData.ts';
import type { SelectionType } from '../../src/core/contracts/sourceRegions.ts';
import type { PlanOwner } from './plans.ts';

/** One version of a plan in PDF. Its file is stored under its id. */
export interface DocumentRecord {
  readonly id: string;
  /** Id of the first version, shared by all versions. */
  readonly chainId: string;
  readonly createdAt: string;
  readonly uploadedById: string;
  readonly documentVersion: string;
  readonly originalName: string;
  readonly byteSize: number;
  readonly sha256: string;
  /** The lines of text on each page. */
  readonly pages: readonly (readonly TextLine[])[];
  title: string;
  description: string | null;
  /** Review state. It is kept when a newer version replaces the document; answers then contain `REPLACED`. */
  status: Exclude<DocumentState, 'REPLACED'>;
  isCurrent: boolean;
  isPrimary: boolean;
  version: number;
  /** Null unless withdrawn. A withdrawn document isn't listed, and employees can't open it. */
  withdrawnAt: string | null;
  /** Id of the document's import draft. Null until its first entry. */
  draftId: string | null;
}

export interface TextLine {
  readonly text: string;
  /** In fractions of the page's width and height. */
  readonly rectangle: Rectangle;
}

export interface RegionRecord extends Rectangle {
  readonly id: string;
  readonly documentId: string;
  pageNumber: number;
  selectionType: SelectionType;
  note: string | null;
  origin: { readonly objectType: EntityKind; readonly objectId: string } | null;
  entryId: string | null;
  version: number;
}

/** An entry of a document's import draft. */
export interface EntryRecord {
  readonly id: string;
  readonly documentId: string;
  readonly createdAt: string;
  readonly objectType: ImportEntryKind;
  fields: FieldValues;
  status: ImportEntryState;
  proposedAction: ProposedAction;
  existingObjectId: string | null;
  regionIds: string[];
  version: number;
  /** The last recognition run that found the entry. */
  analysisId: string | null;
  /** The values that this run read. The user may have edited `fields` since. */
  foundFields: FieldValues | null;
  recognition: NonNullable<ImportEntry['recognitionMeta']> | null;
  /** Token of the last comparison with the project. Cleared by every change of the entry. */
  comparisonToken: string | null;
}

/** A recognition run. Its progress is derived from the clock. */
export interface AnalysisRecord {
  readonly id: string;
  readonly documentId: string;
  readonly createdAt: string;
  readonly startedById: string;
  /** In milliseconds. */
  readonly duration: number;
  readonly ocr: boolean;
  version: number;
  cancelRequestedAt: string | null;
  /** Whether the user has finished reviewing the results. */
  isReviewed: boolean;
  errorCode: string | null;
  /** When the results were added to the import draft. Null until then: the run has no results yet. */
  publishedAt: string | null;
  entryIds: string[];
  evidence: FieldEvidence[];
  edges: Omit<ProposedEdge, 'sourceEntry' | 'targetEntry'>[];
  topology: TopologyItem[];
  warnings: readonly (string | { readonly pageNumber: number; readonly code: string })[];
}

/** A value that the user read on a page and entered by hand. */
export interface ReferenceDataRecord extends Omit<ReferenceRecord, 'author'> {
  readonly list: ReferenceList;
  readonly documentId: string;
  readonly authorId: string;
}

/** An import of objects from a document's import draft into the project. */
export interface ApplicationRecord {
  readonly id: string;
  readonly documentId: string;
  readonly analysisId: string;
  readonly createdAt: string;
  readonly actorId: string;
  /** The document's names when the import was prepared. */
  readonly documentName: { readonly title: string; readonly label: string };
  version: number;
  status: 'DRAFT' | 'APPLIED';
  appliedAt: string | null;
  counts: Record<string, number>;
  /** Refused attempts to apply the import. */
  readonly attempts: { readonly at: string; readonly userId: string; readonly code: string }[];
  /** Hash over the recognition runs, the draft and the document: if it differs, the import is stale. */
  readonly sourceSignature: string;
  readonly items: ApplicationItemRecord[];
}

/** An object that the import plans. Fields of other items refer to it by the item's id. */
export interface ApplicationItemRecord {
  readonly id: string;
  readonly entryId: string | null;
  readonly objectType: ApplicationKind;
  readonly original: FieldValues;
  readonly recognitionCategory: RecognitionCategory;
  readonly sources: readonly { readonly pageNumber: number; readonly rectangle: Rectangle }[];
  fields: FieldValues;
  action: ApplicationAction;
  targetId: string | null;
  targetType: ApplicationKind | null;
  confirmed: boolean;
  selected: boolean;
  /** Id of the created, updated or linked object. Null until the item is applied. */
  objectId: string | null;
}

/** Proposals for the plans of many closures and POPs, which the user applies for one owner at a time. */
export interface AuditBatchRecord {
  readonly id: string;
  readonly applicationId: string;
  readonly reason: string;
  readonly owners: readonly PlanOwner[];
  status: AuditBatch['status'];
  /** Number of owners that are done. */
  cursor: number;
  created: number;
  reused: number;
  /** Token of the preview of the next owner. The step is refused if its preview has changed since. */
  nextToken: string | null;
}
