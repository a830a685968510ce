import { useEffect, useSyncExternalStore } from 'react';
import type { DeviceOfflineState, SignInView } from './offlineTypes.ts';
import { useOfflineLayer } from './useOfflineLayer.ts';

/** Keeps the device's vault in step with the sign-in for as long as the calling element is there. */
export function useDeviceOfflineState({
  serverUser,
  verified,
  unreachable,
  unauthorized,
}: SignInView): DeviceOfflineState & { readonly retry: () => void } {
  const { deviceBootstrap } = useOfflineLayer();
  const state = useSyncExternalStore(deviceBootstrap.subscribe, deviceBootstrap.getState);
  useEffect(() => deviceBootstrap.start(), [deviceBootstrap]);
  useEffect(() => {
    deviceBootstrap.follow({ serverUser, verified, unreachable, unauthorized });
  }, [deviceBootstrap, serverUser, verified, unreachable, unauthorized]);
  return { ...state, retry: deviceBootstrap.retry };
}
