import { listenTo } from './listenTo.ts';

/** Tells whether the device has a network, and when that changes. */
export interface NetworkNotice {
  readonly isOnline: () => boolean;
  /** Gives the way to stop listening. */
  readonly subscribe: (listener: () => void) => () => void;
}

export const networkNotice: NetworkNotice = {
  isOnline: () => globalThis.navigator?.onLine !== false,
  subscribe: (listener) => listenTo(window, ['online', 'offline'], listener),
};
