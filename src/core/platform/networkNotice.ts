/** Tells whether the device has a network, and when that changes. */
export interface NetworkNotice {
  readonly isOnline: () => boolean;
  /** Gives the way to stop listening. */
  readonly subscribe: (listener: () => void) => () => void;
}

export const networkNotice: NetworkNotice = {
  isOnline: () => globalThis.navigator?.onLine !== false,
  subscribe: (listener) => {
    window.addEventListener('online', listener);
    window.addEventListener('offline', listener);
    return () => {
      window.removeEventListener('online', listener);
      window.removeEventListener('offline', listener);
    };
  },
};
