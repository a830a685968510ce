import { useIsOnline } from '../core/platform/useIsOnline.ts';
import { useOfflineData } from '../offline/hooks/useOfflineData.ts';

/**
 * Whether requests to the server make sense: the device is online, and the app doesn't run on the device's data.
 */
export function useServerReach(): boolean {
  const isOnline = useIsOnline();
  const { localOnly } = useOfflineData();
  return isOnline && !localOnly;
}
