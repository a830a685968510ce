import { useEffect, useSyncExternalStore } from 'react';
import type { DeviceOfflineState, SignInView } from '../offlineTypes.ts';
import { useOfflineLayer } from './useOfflineLayer.ts';

/**
 * Keeps the device's vault in step with the sign-in for as long as the calling element is there. It waits while no
 * sign-in is given: who is at work is still being found out.
 */
export function useDeviceOfflineState(
  signIn: SignInView | undefined,
): DeviceOfflineState & { readonly retry: () => void } {
  const { deviceBootstrap } = useOfflineLayer();
  const state = useSyncExternalStore(deviceBootstrap.subscribe, deviceBootstrap.getState);
  useEffect(() => deviceBootstrap.start(), [deviceBootstrap]);
  // It finds out for itself whether anything has changed.
  useEffect(() => {
    if (signIn) deviceBootstrap.follow(signIn);
  });
  return { ...state, retry: deviceBootstrap.retry };
}
