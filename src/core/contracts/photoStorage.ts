import { z } from 'zod';
import { flagOrFalse, stringOrEmpty } from './answerFields.ts';

export const CloudDrive = z.enum(['GOOGLE_DRIVE', 'ONEDRIVE']);
export type CloudDrive = z.infer<typeof CloudDrive>;

/**
 * Names of the drives in request paths, and in the address to which the provider returns the user after the
 * consent.
 */
export const DRIVE_PATHS = { GOOGLE_DRIVE: 'google-drive', ONEDRIVE: 'onedrive' } as const satisfies Record<
  CloudDrive,
  string
>;

export const PhotoStorageProvider = z.enum(['LOCAL_SERVER', ...CloudDrive.options]);
export type PhotoStorageProvider = z.infer<typeof PhotoStorageProvider>;

/** A drive's access data without the secret, which the server never returns. */
export const DriveConfig = z.object({
  clientId: stringOrEmpty,
  /** Only for OneDrive. */
  tenantId: stringOrEmpty,
  rootFolderName: stringOrEmpty,
  isConfigured: flagOrFalse,
  hasClientSecret: flagOrFalse,
  /** "env" if the secret comes from the server's environment variables. */
  secretSource: stringOrEmpty,
  /** The redirect address that must be registered with the provider. */
  redirectUri: stringOrEmpty,
});
export type DriveConfig = z.infer<typeof DriveConfig>;

/** Where a company stores its photos. There is one `status` for all drives. */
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

/** The page on which the drive's owner grants access (OAuth), and the state to send back afterwards. */
export const DriveConsentRequest = z.object({ authorizationUrl: z.string(), state: z.string() });
export type DriveConsentRequest = z.infer<typeof DriveConsentRequest>;

export const DriveConsent = z.strictObject({ code: z.string(), state: z.string() });
export type DriveConsent = z.infer<typeof DriveConsent>;

export const StorageTestResult = z.object({ ok: z.boolean(), errorCode: z.string().optional() });
export type StorageTestResult = z.infer<typeof StorageTestResult>;

export const PhotoStorageChoice = z.strictObject({ provider: PhotoStorageProvider });
export type PhotoStorageChoice = z.infer<typeof PhotoStorageChoice>;
