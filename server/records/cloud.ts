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

/** Where a company keeps its reports, photos and backups. */
export interface CloudRecord {
  settings: CloudSettings;
  /** Rises only with the settings. */
  version: number;
  /**
   * Which secrets are stored, by provider and authentication mode, and whether the provider takes them. Nobody here needs
   * the secrets themselves, so they aren't kept.
   */
  readonly credentials: Map<string, Record<string, 'VALID' | 'WRONG'>>;
  lastTest: { readonly at: string; readonly fault: CloudFault | null } | null;
  /** The newest last. Old ones leave it. */
  readonly jobs: CloudJobRecord[];
  /** How many successful ones have left it. */
  forgottenUploads: number;
  /** When each photo came to the current place in the cloud, by `photoKey`. */
  readonly uploadedPhotos: Map<string, string>;
}

/** Why nothing can be brought to the cloud. */
export type CloudFault =
  'NO_PROVIDER' | 'SWITCHED_OFF' | 'CREDENTIALS_MISSING' | 'CREDENTIALS_REFUSED' | 'NOT_STORED';

export interface CloudJobRecord extends CloudJob {
  remotePath: string;
  status: CloudJob['status'];
  completedAt: string | null;
  fileSizeBytes: number | null;
  lastError: CloudFault | null;
  prunedAt: string | null;
  /** Below the company's folder: folders, then the file's name. */
  place: readonly string[];
  /** Where its bytes lie among the stored files, to try it again. A backup is made anew. */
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
