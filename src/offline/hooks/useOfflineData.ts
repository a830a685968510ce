import { createContext, useContext } from 'react';
import type { QueuedOperation, StoredPackage } from '../offlineTypes.ts';

/** What the device holds for the user shown. */
export interface OfflineData {
  /** Screens show what the device holds, since the server can't be used. */
  readonly localOnly: boolean;
  /** Packages and queue have been read. */
  readonly ready: boolean;
  /** Those that may be worked with: neither deleted nor revoked nor expired. */
  readonly packages: readonly StoredPackage[];
  /** The copies that have only grown too old. */
  readonly expired?: readonly ExpiredCopy[];
  /** The whole queue in local order. */
  readonly operations: readonly QueuedOperation[];
}

export type ExpiredCopy = Pick<StoredPackage, 'project' | 'expiresAt'>;

export const OfflineDataContext = createContext<OfflineData>({
  localOnly: false,
  ready: false,
  packages: [],
  operations: [],
});

export function useOfflineData(): OfflineData {
  return useContext(OfflineDataContext);
}
