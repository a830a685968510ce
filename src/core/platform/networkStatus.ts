import { listenTo } from './listenTo.ts';

/** Tells whether the device has a network, and when that changes. */
export interface NetworkStatus {
  readonly isOnline: () => boolean;
  /** Gives the way to stop listening. */
  readonly subscribe: (listener: () => void) => () => void;
}

export const networkStatus: NetworkStatus = {
  isOnline: () => globalThis.navigator?.onLine !== false,
  subscribe: (listener) => listenTo(window, ['online', 'offline'], listener),
};
