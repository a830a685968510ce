import type { CloudDrive, PhotoStorageProvider } from '../../src/core/contracts/photoStorage.ts';

export interface PhotoStorageRecord {
  provider: PhotoStorageProvider;
  readonly drives: Readonly<Record<CloudDrive, DriveRecord>>;
  /** Consents that have been requested but not completed, by their `state`. */
  readonly openConsents: Map<string, { readonly drive: CloudDrive; readonly userId: string }>;
}

export interface DriveRecord {
  clientId: string;
  tenantId: string;
  rootFolderName: string;
  /** Only where the secret comes from. The secret itself isn't stored, since no drive is ever reached. */
  secretSource: 'none' | 'env' | 'company';
  connection: DriveConnection | null;
}

export interface DriveConnection {
  readonly accountEmail: string;
  /** How the simulated drive responds from now on. */
  readonly conduct: DriveConduct;
  /** The last known status: that access was withdrawn only shows when the drive is used. */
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
