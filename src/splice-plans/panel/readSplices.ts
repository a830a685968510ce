import type { ListPage } from '../../core/ui/PagedList.tsx';
import { PAGE_SIZE } from '../../core/ui/Pagination.tsx';

export interface ReadPage<Row> extends ListPage<Row> {
  readonly readAt: number;
}

interface Reading<Row> {
  /** The pages from the previous call; empty at first. */
  readonly known: readonly ReadPage<Row>[];
  readonly isInSight: (row: Row) => boolean;
  readonly readPage: (page: number) => Promise<ListPage<Row>>;
  /**
   * Called with the pages loaded so far while the others are still loading, unless `known` has at least as many.
   */
  readonly onPart: (pages: readonly ReadPage<Row>[]) => void;
  readonly now?: number;
}

const OLD_MS = 60_000;
/** Limits parallel requests, so that a completed splice can be sent without delay. */
const MOST_AT_ONCE = 4;

/**
 * Reads all splices of an active plan. There can be a thousand, and the list is refetched every few seconds, so a
 * page without visible rows is only refetched once a minute. Splices never move to another page.
 */
export async function readSplices<Row>(reading: Reading<Row>): Promise<readonly ReadPage<Row>[]> {
  const { known, isInSight, readPage, onPart, now = Date.now() } = reading;
  async function read(page: number): Promise<ReadPage<Row>> {
    const last = known[page - 1];
    // `readAt` is in the future if the device's clock has been set back since.
    const isRecent = last && Math.abs(now - last.readAt) < OLD_MS;
    if (isRecent && !last.items.some(isInSight)) return last;
    return { ...(await readPage(page)), readAt: now };
  }

  const pages = [await read(1)];
  const count = Math.ceil((pages[0]?.total ?? 0) / PAGE_SIZE);
  while (pages.length < count) {
    if (pages.length > known.length) onPart([...pages]);
    const left = Math.min(MOST_AT_ONCE, count - pages.length);
    const from = pages.length + 1;
    pages.push(...(await Promise.all(Array.from({ length: left }, (_, index) => read(from + index)))));
  }
  return pages;
}
