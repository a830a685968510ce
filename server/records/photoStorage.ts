import type { CloudDrive, PhotoStorageProvider } from '../../src/core/contracts/photoStorage.ts';

export interface PhotoStorageRecord {
  provider: PhotoStorageProvider;
  readonly drives: Readonly<Record<CloudDrive, DriveRecord>>;
  /** Consents under way, by their `state`. */
  readonly openConsents: Map<string, { readonly drive: CloudDrive; readonly userId: string }>;
}

export interface DriveRecord {
  clientId: string;
  tenantId: string;
  rootFolderName: string;
  /** Nobody here needs the secret itself, so it isn't kept. */
  secretSource: 'none' | 'env' | 'company';
  connection: DriveConnection | null;
}

export interface DriveConnection {
  readonly accountEmail: string;
  /** What the drive answers from now on. */
  readonly conduct: DriveConduct;
  /** What is known of it: a withdrawn access shows only when the drive is used. */
  status: 'CONNECTED' | 'TOKEN_EXPIRED' | 'ERROR';
}

export type DriveConduct = 'WORKS' | 'ACCESS_WITHDRAWN' | 'OUT_OF_REACH';

export function createPhotoStorage(): PhotoStorageRecord {
  const createDrive = (): DriveRecord => ({
    clientId: '',
    tenantId: '',
    rootFolderName: '',
    secretSource: 'none',
    connection: null,
  });
  return {
    provider: 'LOCAL_SERVER',
    drives: { GOOGLE_DRIVE: createDrive(), ONEDRIVE: createDrive() },
    openConsents: new Map(),
  };
}
