import { createContext, useContext } from 'react';
import type { QueuedOperation, StoredPackage } from '../offlineTypes.ts';

/** What the device has stored for the viewer. */
export interface OfflineData {
  /** Whether screens show the device's data, because the server can't be used. */
  readonly localOnly: boolean;
  /** Whether packages and queue have been loaded. */
  readonly ready: boolean;
  /** Only usable packages: neither deleted, revoked nor expired. */
  readonly packages: readonly StoredPackage[];
  /** Packages that are unusable only because they have expired. */
  readonly expired?: readonly ExpiredCopy[];
  /** The whole queue, ordered by `localSequence`. */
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
