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
  lastTest: { readonly at: string; readonly status: string; readonly error: string | null } | null;
  /** Oldest first. */
  readonly jobs: CloudJobRecord[];
}

export interface CloudJobRecord extends CloudJob {
  status: CloudJob['status'];
  completedAt: string | null;
  fileSizeBytes: number | null;
  lastError: string | null;
  prunedAt: string | null;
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
  };
}
