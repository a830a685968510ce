import type { LanguageMode, UserRole } from '../../src/core/contracts/accounts.ts';
import type { DrumStatus } from '../../src/core/contracts/enumerations.ts';
import type { PhotoCaption } from '../../src/core/contracts/photos.ts';
import type { CloudRecord } from './cloud.ts';
import type { PhotoStorageRecord } from './photoStorage.ts';

export interface CompanyRecord {
  readonly id: string;
  readonly createdAt: string;
  name: string;
  version: number;
  photoCaption: PhotoCaption;
  readonly photoStorage: PhotoStorageRecord;
  readonly drums: Map<string, DrumRecord>;
  readonly cassetteReceipts: Map<string, ReceiptRecord>;
  readonly cloud: CloudRecord;
}

export interface ReceiptRecord {
  readonly id: string;
  readonly quantity: number;
  readonly note: string | null;
  readonly createdAt: string;
  readonly createdById: string;
}

export interface DrumRecord {
  readonly id: string;
  readonly drumNumber: string;
  readonly rezizCount: number;
  readonly initialMeters: number;
  readonly supplier: string | null;
  readonly note: string | null;
  readonly createdAt: string;
  status: DrumStatus;
  version: number;
  /** Set when the drum is removed from the stock. Cables that were laid from it still refer to it. */
  removedAt?: string;
}

export interface UserRecord {
  readonly id: string;
  readonly companyId: string;
  readonly login: string;
  readonly email: string | null;
  readonly createdAt: string;
  name: string;
  role: UserRole;
  languageMode: LanguageMode;
  passwordHash: string;
  mustChangePassword: boolean;
  blocked: boolean;
}

/** Stored under the hash of the cookie's secret, so that the stored records can't be used to sign in. */
export interface SessionRecord {
  readonly userId: string;
  readonly createdAt: string;
}
