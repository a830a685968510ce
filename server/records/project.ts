import type { SourceDocument } from '../../src/core/contracts/documents.ts';
import type { ProjectStatus } from '../../src/core/contracts/enumerations.ts';
import type { ImportWarning } from '../../src/core/contracts/projects.ts';
import type {
  ErrorReportRecord,
  ProposalRecord,
  SourceCorrectionRecord,
  TechnicalChangeRecord,
} from './corrections.ts';
import type {
  AnalysisRecord,
  ApplicationRecord,
  AuditBatchRecord,
  DocumentRecord,
  EntryRecord,
  ReferenceDataRecord,
  RegionRecord,
} from './documents.ts';
import type {
  BundleRecord,
  CableRecord,
  EvsRecord,
  KvzRecord,
  MuffeRecord,
  PopRecord,
  SchachtRecord,
  TubeRecord,
} from './network.ts';
import type { ActivityRecord, CommentRecord, PhotoRecord } from './notes.ts';
import type { PlanRecord } from './plans.ts';

/** A project with everything in it. Online screens, offline packages, plans and reports all read these records. */
export interface ProjectRecord {
  readonly id: string;
  readonly companyId: string;
  readonly createdAt: string;
  name: string;
  locality: string;
  description: string | null;
  status: ProjectStatus;
  updatedAt: string;
  version: number;
  /** Set while the project is in the trash. */
  deletedAt: string | null;
  deletedById: string | null;
  /** Employees without access. All other employees of the company have access to the project. */
  withdrawnUserIds: string[];
  importWarnings: ImportWarning[];

  readonly kvz: Map<string, KvzRecord>;
  readonly schachts: Map<string, SchachtRecord>;
  readonly muffen: Map<string, MuffeRecord>;
  readonly pops: Map<string, PopRecord>;
  readonly evs: Map<string, EvsRecord>;
  readonly cables: Map<string, CableRecord>;
  /** Replaced and removed cables, and those that a technical change is to lay. Their tubes are in `tubes`. */
  readonly cablesOutside: Map<string, CableRecord>;
  readonly tubes: Map<string, TubeRecord>;
  /** Cables that continue into one another without a splice, according to the documents. */
  readonly continuities: { readonly sourceCableId: string; readonly targetCableId: string }[];
  readonly bundles: Map<string, BundleRecord>;
  readonly plans: Map<string, PlanRecord>;
  /** By id of the corrected object. */
  readonly sourceCorrections: Map<string, SourceCorrectionRecord>;
  readonly errorReports: Map<string, ErrorReportRecord>;
  readonly proposals: Map<string, ProposalRecord>;
  readonly technicalChanges: Map<string, TechnicalChangeRecord>;
  /** Plans in PDF, oldest first. */
  readonly documents: Map<string, DocumentRecord>;
  readonly regions: Map<string, RegionRecord>;
  readonly importEntries: Map<string, EntryRecord>;
  readonly analyses: Map<string, AnalysisRecord>;
  readonly referenceData: Map<string, ReferenceDataRecord>;
  readonly importApplications: Map<string, ApplicationRecord>;
  readonly auditBatches: Map<string, AuditBatchRecord>;
  readonly comments: Map<string, CommentRecord>;
  readonly photos: Map<string, PhotoRecord>;
  /** Oldest first. */
  readonly sourceDocuments: SourceDocument[];
  /** Oldest first. */
  readonly activity: ActivityRecord[];

  /** Results of applied operations, by operation id. A resent operation gets the same answer again. */
  readonly appliedOperations: Map<string, AppliedOperation>;
  /** Undelivered work that devices reported while the project was in the trash, by device id. */
  readonly blockedDevices: Map<string, BlockedDeviceRecord>;
}

export interface AppliedOperation {
  readonly applied: true;
  readonly appliedAt: string;
  readonly resolution?: 'ALREADY_SATISFIED';
  readonly photoId?: string;
}

export interface BlockedDeviceRecord {
  readonly userId: string;
  readonly reportedAt: string;
  readonly pendingCount: number;
  readonly photoCount: number;
}
