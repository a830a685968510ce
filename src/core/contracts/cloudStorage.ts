import { z } from 'zod';
import { anyCode, flagOrFalse, numberOrZero, partOrEmpty, stringOrEmpty } from './answerFields.ts';
import { lineText, uuid, Version } from './fields.ts';

// The settings offer the providers in this order.
export const CloudProvider = z.enum(['NONE', 'GOOGLE_DRIVE', 'ONEDRIVE', 'WEBDAV', 'LOCAL_VPS']);
export type CloudProvider = z.infer<typeof CloudProvider>;

export const GoogleAuthMode = z.enum(['OAUTH2', 'SERVICE_ACCOUNT']);
export type GoogleAuthMode = z.infer<typeof GoogleAuthMode>;

export const CloudJob = z.object({
  id: uuid,
  kind: anyCode<'PHOTO' | 'REPORT' | 'BACKUP'>(),
  status: anyCode<'PENDING' | 'PROCESSING' | 'SUCCEEDED' | 'FAILED'>(),
  /** The file's path at the provider. */
  remotePath: stringOrEmpty,
  createdAt: z.string(),
  completedAt: z.string().nullable(),
  fileSizeBytes: z.number().nullable(),
  lastError: z.string().nullable(),
  /** When backup rotation deleted the file. Null if the file still exists. */
  prunedAt: z.string().nullable(),
});
export type CloudJob = z.infer<typeof CloudJob>;

export const CloudJobs = z.object({ items: z.array(CloudJob) });

/** Answer to a command that includes an upload. The server sends it once the upload has ended. */
export const CloudJobAnswer = z.object({
  job: partOrEmpty({ status: stringOrEmpty, remotePath: stringOrEmpty, lastError: stringOrEmpty }),
});
export type EndedUpload = z.infer<typeof CloudJobAnswer>['job'];

export function hasSucceeded({ status }: EndedUpload): boolean {
  return status === 'SUCCEEDED';
}

/** The provider's settings without its secrets. Those are sent separately, and the server never returns them. */
const configJson = z.record(z.string(), z.string());

const schedule = {
  autoUploadPhotos: z.boolean(),
  backupScheduleEnabled: z.boolean(),
  /** 0 is Sunday. */
  backupWeekday: z.int().min(0).max(6),
  backupHour: z.int().min(0).max(23),
  backupMinute: z.int().min(0).max(59),
  backupTimezone: z.string(),
  /** 0 keeps all backups. */
  backupRetentionCount: z.int().min(0).max(52),
};

export const CloudConfig = z.object({
  version: Version,
  provider: anyCode<CloudProvider>(),
  enabled: z.boolean(),
  companyFolderName: z.string().nullable(),
  organizationName: stringOrEmpty,
  configJson: z.preprocess((plain) => plain ?? {}, configJson),
  /** Whether the server has credentials for the current provider. */
  hasCredentials: z.boolean(),
  ...schedule,
  backupTimezone: stringOrEmpty,
  backupRetentionCount: schedule.backupRetentionCount.default(4),
  lastTestAt: z.string().nullable(),
  lastTestStatus: z.string().nullable(),
  lastTestError: z.string().nullable(),
  queue: partOrEmpty({
    pending: numberOrZero,
    processing: numberOrZero,
    succeeded: numberOrZero,
    failed: numberOrZero,
  }),
});
export type CloudConfig = z.infer<typeof CloudConfig>;

export const CloudConfigInput = z.strictObject({
  version: Version,
  provider: CloudProvider,
  enabled: z.boolean(),
  companyFolderName: lineText(1, 200).nullable(),
  configJson,
  ...schedule,
  credentials: z.record(z.string(), z.string()).optional(),
});
export type CloudConfigInput = z.infer<typeof CloudConfigInput>;

export const CloudTestResult = z.object({
  ok: flagOrFalse,
  details: z.string().nullish(),
  error: z.string().nullish(),
});
export type CloudTestResult = z.infer<typeof CloudTestResult>;

export const PhotoUploadResult = z.object({
  enqueued: numberOrZero,
  succeeded: numberOrZero,
  failed: numberOrZero,
});
export type PhotoUploadResult = z.infer<typeof PhotoUploadResult>;
