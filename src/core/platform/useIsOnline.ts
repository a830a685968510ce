import { useSyncExternalStore } from 'react';
import { networkStatus } from './networkStatus.ts';

/** Whether the device has a network. The component rerenders when that changes. */
export function useIsOnline(): boolean {
  return useSyncExternalStore(networkStatus.subscribe, networkStatus.isOnline);
}
