import type { CloudConfig, CloudJob } from '../../src/core/contracts/cloudStorage.ts';

export type CloudSettings = Omit<
  CloudConfig,
  | 'version'
  | 'organizationName'
  | 'hasCredentials'
  | 'lastTestAt'
  | 'lastTestStatus'
  | 'lastTestError'
  | 'queue'
>;

/** A company's cloud storage for reports, photos and backups. */
export interface CloudRecord {
  settings: CloudSettings;
  /** Incremented only when the settings are saved, not by uploads. */
  version: number;
  /**
   * Which secrets are stored, by provider and authentication mode, and whether the provider accepts them. The
   * secrets themselves aren't stored, since no cloud is ever reached.
   */
  readonly credentials: Map<string, Record<string, 'VALID' | 'WRONG'>>;
  lastTest: { readonly at: string; readonly fault: CloudFault | null } | null;
  /** Oldest first. Once the log is full, the oldest jobs are dropped. */
  readonly jobs: CloudJobRecord[];
  /** Number of successful uploads that were dropped from `jobs`. */
  forgottenUploads: number;
  /** Upload time by `photoKey`. Cleared when the company changes its cloud folder or provider. */
  readonly uploadedPhotos: Map<string, string>;
}

/** Why an upload to the cloud fails. */
export type CloudFault =
  'NO_PROVIDER' | 'SWITCHED_OFF' | 'CREDENTIALS_MISSING' | 'CREDENTIALS_REFUSED' | 'NOT_STORED';

export interface CloudJobRecord extends CloudJob {
  remotePath: string;
  status: CloudJob['status'];
  completedAt: string | null;
  fileSizeBytes: number | null;
  lastError: CloudFault | null;
  prunedAt: string | null;
  /** Path below the company's folder: folders, then the file name. */
  place: readonly string[];
  /** Where the file is stored, so that the upload can be retried. Null for a backup, which is built again. */
  readonly source: { readonly folder: string; readonly id: string } | null;
}

export function photoKey(projectId: string, photoId: string): string {
  return `${projectId}/${photoId}`;
}

export function createCloud(): CloudRecord {
  return {
    settings: {
      provider: 'NONE',
      enabled: false,
      companyFolderName: null,
      configJson: {},
      autoUploadPhotos: true,
      backupScheduleEnabled: true,
      backupWeekday: 0,
      backupHour: 0,
      backupMinute: 0,
      backupTimezone: 'Europe/Berlin',
      backupRetentionCount: 4,
    },
    version: 0,
    credentials: new Map(),
    lastTest: null,
    jobs: [],
    forgottenUploads: 0,
    uploadedPhotos: new Map(),
  };
}
