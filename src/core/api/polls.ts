import type { Query } from '@tanstack/react-query';

const POLL_MS = 7_000;
const LONGEST_MS = 60_000;
const FOLLOW_MS = 2_000;

type Updates = Pick<Query['state'], 'dataUpdateCount' | 'errorUpdateCount'>;

/** Seen again after a while, a page asks at once. */
const polled = { staleTime: POLL_MS, refetchIntervalInBackground: true } as const;

/** Asks every few seconds how the splices stand, and seldom while nobody sees the page. */
export const steadyPoll = { ...polled, refetchInterval: () => pauseAfter(0) } as const;

/** The same, but less and less often while it fails. It counts the failures of one page. */
export function createBackoffPoll() {
  let last: Updates = { dataUpdateCount: 0, errorUpdateCount: 0 };
  function refetchInterval({ state }: { readonly state: Updates }): number {
    const { dataUpdateCount, errorUpdateCount } = state;
    if (dataUpdateCount !== last.dataUpdateCount) last = { dataUpdateCount, errorUpdateCount };
    return pauseAfter(errorUpdateCount - last.errorUpdateCount);
  }
  return { ...polled, refetchInterval };
}

/** Asks again soon as long as the last answer tells of something that the server is still at. */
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
