import { z } from 'zod';
import { flagOrFalse, stringOrEmpty } from './answerFields.ts';

export const CloudDrive = z.enum(['GOOGLE_DRIVE', 'ONEDRIVE']);
export type CloudDrive = z.infer<typeof CloudDrive>;

/** How a drive is called in paths, and in the address by which its owner's consent comes back. */
export const DRIVE_PATHS = { GOOGLE_DRIVE: 'google-drive', ONEDRIVE: 'onedrive' } as const satisfies Record<
  CloudDrive,
  string
>;

export const PhotoStorageProvider = z.enum(['LOCAL_SERVER', ...CloudDrive.options]);
export type PhotoStorageProvider = z.infer<typeof PhotoStorageProvider>;

/** A drive's access data, without the secret: that only ever goes to the server. */
export const DriveConfig = z.object({
  clientId: stringOrEmpty,
  /** OneDrive only. */
  tenantId: stringOrEmpty,
  rootFolderName: stringOrEmpty,
  isConfigured: flagOrFalse,
  hasClientSecret: flagOrFalse,
  /** "env" while the server's own surroundings supply the secret. */
  secretSource: stringOrEmpty,
  /** The return address to register with the drive's owner. */
  redirectUri: stringOrEmpty,
});
export type DriveConfig = z.infer<typeof DriveConfig>;

/** Where a company's photos are kept. There is one connection state, not one a drive. */
export const PhotoStorageState = z.object({
  provider: PhotoStorageProvider.catch('LOCAL_SERVER'),
  status: stringOrEmpty,
  accountEmail: stringOrEmpty,
  providers: z.object({ googleDrive: DriveConfig, onedrive: DriveConfig }),
});
export type PhotoStorageState = z.infer<typeof PhotoStorageState>;

export const DriveConfigInput = z.strictObject({
  clientId: z.string(),
  clientSecret: z.string().optional(),
  tenantId: z.string().optional(),
  rootFolderName: z.string(),
});
export type DriveConfigInput = z.infer<typeof DriveConfigInput>;

/** The consent of a drive's owner, as it is asked for. */
export const DriveConsentRequest = z.object({ authorizationUrl: z.string(), state: z.string() });
export type DriveConsentRequest = z.infer<typeof DriveConsentRequest>;

export const DriveConsent = z.strictObject({ code: z.string(), state: z.string() });
export type DriveConsent = z.infer<typeof DriveConsent>;

export const StorageTestResult = z.object({ ok: z.boolean(), errorCode: z.string().optional() });
export type StorageTestResult = z.infer<typeof StorageTestResult>;

export const PhotoStorageChoice = z.strictObject({ provider: PhotoStorageProvider });
export type PhotoStorageChoice = z.infer<typeof PhotoStorageChoice>;
