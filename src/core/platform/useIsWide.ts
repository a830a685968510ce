import { useSyncExternalStore } from 'react';

// Where the look turns from the phone's frame to the desktop's.
const wide = globalThis.window?.matchMedia('(min-width: 900px)');

/** Whether there is room for the side navigation. */
export function useIsWide(): boolean {
  return useSyncExternalStore(subscribe, () => wide?.matches ?? false);
}

function subscribe(listener: () => void): () => void {
  wide?.addEventListener('change', listener);
  return () => wide?.removeEventListener('change', listener);
}
