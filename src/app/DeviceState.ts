import type { useDeviceOfflineState } from '../offline/useDeviceOfflineState.ts';

export type DeviceState = ReturnType<typeof useDeviceOfflineState>;
