import type { useDeviceOfflineState } from '../offline/hooks/useDeviceOfflineState.ts';

export type DeviceState = ReturnType<typeof useDeviceOfflineState>;
