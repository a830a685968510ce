import { useMediaQuery } from './useMediaQuery.ts';

/** Whether there is room for the side navigation: where the look turns from the phone's frame to the desktop's. */
export function useIsWide(): boolean {
  return useMediaQuery('(min-width: 900px)');
}
