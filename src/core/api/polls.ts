import type { Query } from '@tanstack/react-query';

const POLL_MS = 7_000;
const LONGEST_MS = 60_000;
const FOLLOW_MS = 2_000;

type Updates = Pick<Query['state'], 'dataUpdateCount' | 'errorUpdateCount'>;

/** Data becomes stale soon, so that a page refetches immediately when the user returns to it. */
const polled = { staleTime: POLL_MS, refetchIntervalInBackground: true } as const;

/** Refetches the state of splices every few seconds, and less often while the page is hidden. */
export const steadyPoll = { ...polled, refetchInterval: () => pauseAfter(0) } as const;

/**
 * Like `steadyPoll`, but with backoff while requests fail. Each page needs its own, since it counts the failures.
 */
export function createBackoffPoll() {
  let last: Updates = { dataUpdateCount: 0, errorUpdateCount: 0 };
  function refetchInterval({ state }: { readonly state: Updates }): number {
    const { dataUpdateCount, errorUpdateCount } = state;
    if (dataUpdateCount !== last.dataUpdateCount) last = { dataUpdateCount, errorUpdateCount };
    return pauseAfter(errorUpdateCount - last.errorUpdateCount);
  }
  return { ...polled, refetchInterval };
}

/** Refetches at short intervals while the last answer shows that the server is still working on something. */
export function pollWhile<Data>(isGoingOn: (data: Data) => boolean) {
  return {
    refetchInterval: ({ state: { data } }: { readonly state: { readonly data: Data | undefined } }) =>
      data !== undefined && isGoingOn(data) && FOLLOW_MS,
  };
}

function pauseAfter(failures: number): number {
  const isHidden = document.visibilityState === 'hidden';
  return isHidden ? LONGEST_MS : Math.min(LONGEST_MS, POLL_MS * 2 ** failures);
}
