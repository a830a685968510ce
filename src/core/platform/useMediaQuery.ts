import { useCallback, useSyncExternalStore } from 'react';

/** Whether the display matches a media query, such as "(min-width: 820px)". */
export function useMediaQuery(query: string): boolean {
  const subscribe = useCallback(
    (listener: () => void) => {
      const display = matchMedia(query);
      display.addEventListener('change', listener);
      return () => display.removeEventListener('change', listener);
    },
    [query],
  );
  return useSyncExternalStore(subscribe, () => matchMedia(query).matches);
}
