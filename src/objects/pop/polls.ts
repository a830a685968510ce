import type { Query } from '@tanstack/react-query';

const POLL_MS = 7_000;
const LONGEST_MS = 60_000;

/** How often a page asks how the splices stand: seldom while nobody sees it, and less and less while it fails. */
export function pollEvery(failures = 0): number {
  const isHidden = document.visibilityState === 'hidden';
  return isHidden ? LONGEST_MS : Math.min(LONGEST_MS, POLL_MS * 2 ** failures);
}

/** What both polls of this room have alike. Seen again after a while, a page is asked for at once. */
export const polled = { staleTime: POLL_MS, refetchIntervalInBackground: true } as const;

type Updates = Pick<Query['state'], 'dataUpdateCount' | 'errorUpdateCount'>;

/** Counts the failures since the last success. */
export function createFailureCount(): (state: Updates) => number {
  let last: Updates = { dataUpdateCount: 0, errorUpdateCount: 0 };
  return ({ dataUpdateCount, errorUpdateCount }) => {
    if (dataUpdateCount !== last.dataUpdateCount) last = { dataUpdateCount, errorUpdateCount };
    return errorUpdateCount - last.errorUpdateCount;
  };
}
