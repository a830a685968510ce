import type { BrowserContext, Page, Request } from '@playwright/test';

/** The pending requests of each context, and when they were sent. */
const pendingRequests = new WeakMap<BrowserContext, Map<Request, number>>();

/** Must precede the first request of the pages for which `letPass` or `waitForResponses` is called. */
export function watchRequests(context: BrowserContext): void {
  const pending = new Map<Request, number>();
  pendingRequests.set(context, pending);
  const end = (request: Request) => pending.delete(request);
  context
    .on('request', (request) => pending.set(request, Date.now()))
    .on('requestfinished', end)
    .on('requestfailed', end);
}

/**
 * Waits for pending answers. Call it before the test changes data on the server: answers that arrive later would
 * wrongly count as fresh.
 */
export async function waitForResponses(page: Page, isAwaited = (_: Request) => true): Promise<void> {
  const pending = pendingRequests.get(page.context());
  if (!pending) throw new Error('The requests of this page aren’t watched');
  // A response that is never read to its end would count as in flight forever.
  const canStillEnd = (sentAt: number) => Date.now() - sentAt < 5000;
  while ([...pending].some(([request, sentAt]) => isAwaited(request) && canStillEnd(sentAt))) {
    await page.waitForTimeout(20);
  }
}

/**
 * Advances the page's fake clock in short steps, and waits for the answers in between. During a single long step,
 * pending requests would time out, and an answer that arrives late would postpone the next request.
 */
export async function letPass(page: Page, milliseconds: number, isAwaited?: (request: Request) => boolean) {
  for (let left = milliseconds; left > 0; left -= 1000) {
    await page.clock.runFor(Math.min(left, 1000));
    await waitForResponses(page, isAwaited);
    // The page needs a moment to process an answer.
    await page.waitForTimeout(20);
  }
}
