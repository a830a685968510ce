import { useSyncExternalStore } from 'react';
import { networkNotice } from './networkNotice.ts';

/** Whether the device has a network; the calling element is drawn anew when that changes. */
export function useIsOnline(): boolean {
  return useSyncExternalStore(networkNotice.subscribe, networkNotice.isOnline);
}
