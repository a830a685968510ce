import { useMediaQuery } from './useMediaQuery.ts';

/** Whether there is space for the side navigation: here the layout changes from phone to desktop. */
export function useIsWide(): boolean {
  return useMediaQuery('(min-width: 900px)');
}
