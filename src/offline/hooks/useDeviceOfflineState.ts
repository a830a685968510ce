import { useEffect, useSyncExternalStore } from 'react';
import type { DeviceOfflineState, SignInView } from '../offlineTypes.ts';
import { useOfflineLayer } from './useOfflineLayer.ts';

/**
 * Keeps the device's vault in sync with the sign-in while the calling component is mounted. Opens no vault while
 * `signIn` is undefined, since the user isn't known yet.
 */
export function useDeviceOfflineState(
  signIn: SignInView | undefined,
): DeviceOfflineState & { readonly retry: () => void } {
  const { deviceBootstrap } = useOfflineLayer();
  const state = useSyncExternalStore(deviceBootstrap.subscribe, deviceBootstrap.getState);
  useEffect(() => deviceBootstrap.start(), [deviceBootstrap]);
  // Runs after every render: `follow` ignores an unchanged sign-in.
  useEffect(() => {
    if (signIn) deviceBootstrap.follow(signIn);
  });
  return { ...state, retry: deviceBootstrap.retry };
}
