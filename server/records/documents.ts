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

/** One version of a plan. Its bytes are stored under its id. */
export interface DocumentRecord {
  readonly id: string;
  /** That of the first version. */
  readonly chainId: string;
  readonly createdAt: string;
  readonly uploadedById: string;
  readonly documentVersion: string;
  readonly originalName: string;
  readonly byteSize: number;
  readonly sha256: string;
  /** What stands on each page. */
  readonly pages: readonly (readonly TextLine[])[];
  title: string;
  description: string | null;
  /** How far its review is, also when a newer version stands in its place. */
  status: Exclude<DocumentState, 'REPLACED'>;
  isCurrent: boolean;
  isPrimary: boolean;
  version: number;
  /** It is closed to employees then, and left out of the list. */
  withdrawnAt: string | null;
  /** Of its import draft, once there is one. */
  draftId: string | null;
}

export interface TextLine {
  readonly text: string;
  /** In shares of the page. */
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
  /** The last run that found it. */
  analysisId: string | null;
  /** What that run read; the fields may have been edited since. */
  foundFields: FieldValues | null;
  recognition: NonNullable<ImportEntry['recognitionMeta']> | null;
  /** Of the last comparison; void after the next change. */
  comparisonToken: string | null;
}

/** A recognition run. How far it is follows from the clock. */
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
  /** Somebody has looked through what it found. */
  isReviewed: boolean;
  errorCode: string | null;
  /** When what it found came into the import draft. There is nothing to read before. */
  publishedAt: string | null;
  entryIds: string[];
  evidence: FieldEvidence[];
  edges: Omit<ProposedEdge, 'sourceEntry' | 'targetEntry'>[];
  topology: TopologyItem[];
  warnings: readonly (string | { readonly pageNumber: number; readonly code: string })[];
}

/** Something that was read on the page by eye. */
export interface ReferenceDataRecord extends Omit<ReferenceRecord, 'author'> {
  readonly list: ReferenceList;
  readonly documentId: string;
  readonly authorId: string;
}

/** A document's import draft on its way into the project. */
export interface ApplicationRecord {
  readonly id: string;
  readonly documentId: string;
  readonly analysisId: string;
  readonly createdAt: string;
  readonly actorId: string;
  /** How the document was called then. */
  readonly documentName: { readonly title: string; readonly label: string };
  version: number;
  status: 'DRAFT' | 'APPLIED';
  appliedAt: string | null;
  counts: Record<string, number>;
  /** Those that were refused. */
  readonly attempts: { readonly at: string; readonly userId: string; readonly code: string }[];
  /** Tells whether the runs, the draft or the document have changed since. */
  readonly sourceSignature: string;
  readonly items: ApplicationItemRecord[];
}

/** Its id names the planned object in the fields of others. */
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
  /** What it has become, or stands for, once it is applied. */
  objectId: string | null;
}

/** Proposals for the plans of many closures and POPs, which somebody applies one after the other. */
export interface AuditBatchRecord {
  readonly id: string;
  readonly applicationId: string;
  readonly reason: string;
  readonly owners: readonly PlanOwner[];
  status: AuditBatch['status'];
  /** How many owners are done. */
  cursor: number;
  created: number;
  reused: number;
  /** Of the preview of the next owner; what would come out differently isn't applied. */
  nextToken: string | null;
}
