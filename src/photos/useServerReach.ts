import { useIsOnline } from '../core/platform/useIsOnline.ts';
import { useOfflineData } from '../offline/hooks/useOfflineData.ts';

/** Whether it makes sense to ask the server: there is a network, and the application isn't living on its own data. */
export function useServerReach(): boolean {
  const isOnline = useIsOnline();
  const { localOnly } = useOfflineData();
  return isOnline && !localOnly;
}
