import { listenTo } from './listenTo.ts';

/** Reports whether the device has a network, and when that changes. */
export interface NetworkStatus {
  readonly isOnline: () => boolean;
  /** Returns a function that removes the listener. */
  readonly subscribe: (listener: () => void) => () => void;
}

export const networkStatus: NetworkStatus = {
  isOnline: () => globalThis.navigator?.onLine !== false,
  subscribe: (listener) => listenTo(window, ['online', 'offline'], listener),
};
