import type { Page, Request } from '@playwright/test';

/** A screen whose time passes in leaps, and only while no answer is under way. */
export interface OpenScreen {
  /** What it has asked of the server, each as method and path below "/api". */
  readonly requests: readonly string[];
  /** Lets some time pass, then what follows from it come. The requests in `unanswered` are not waited for. */
  readonly letPass: (milliseconds: number, unanswered?: readonly string[]) => Promise<void>;
  /** All that stands there, but for notices about the device, times of day and soft hyphens. */
  readonly read: () => Promise<string>;
  /** Presses what stands in place of something that could not be loaded. */
  readonly retry: () => Promise<void>;
  /** Forgets the screen; the page is free for the next one. */
  readonly leave: () => void;
}

/** A screen is opened by a reload of the whole application, or by walking there within the running one, which costs far less. */
export type Way = 'RELOAD' | 'WALK';

/** Opens an address in a page that `installFakeClock` has prepared. */
export async function openScreen(page: Page, address: string, way: Way): Promise<OpenScreen> {
  const requests: string[] = [];
  const pending = new Map<Request, string>();
  const begin = (request: Request) => {
    const { pathname } = new URL(request.url());
    if (!pathname.startsWith('/api/')) return;
    const name = `${request.method()} ${pathname.slice('/api'.length)}`;
    requests.push(name);
    pending.set(request, name);
  };
  const end = (request: Request) => pending.delete(request);
  const watch = () => page.on('request', begin).on('requestfinished', end).on('requestfailed', end);
  if (way === 'WALK') {
    // By way of a page without a heading, so that nothing of the former screen is taken for the next one.
    await walkTo(page, '/nowhere');
    await page.locator('main:not(:has(h1))').waitFor();
    watch();
    await walkTo(page, address);
  } else {
    // A page of its own for every visit would take three times as long.
    await page.goto('about:blank');
    watch();
    await page.goto(address);
  }

  return {
    requests,
    letPass: async (milliseconds, unanswered = []) => {
      await page.clock.runFor(milliseconds);
      // An answer that nobody reads to its end counts as under way for ever.
      const giveUpAt = Date.now() + 20_000;
      // What an answer sets off is sent a moment later.
      for (let quietTimes = 0; quietTimes < 3; quietTimes += 1) {
        const isDrawing = await page.evaluate(async () => {
          await fetch('/favicon.svg');
          return document.querySelector('main .pdf-viewer[aria-busy=true]') !== null;
        });
        const isWaiting = [...pending.values()].some((name) => !unanswered.includes(name));
        if (Date.now() >= giveUpAt) continue;
        if (isWaiting) quietTimes = -1;
        else if (isDrawing && pending.size === 0) {
          // A page of a plan is drawn bit by bit, in the browser's own time.
          await page.clock.runFor(20);
          quietTimes = -1;
        }
      }
    },
    read: () =>
      page.evaluate(() => {
        const shown = document.querySelector('main')?.cloneNode(true);
        if (!(shown instanceof HTMLElement)) return '';
        for (const notice of shown.querySelectorAll('[role=status]')) notice.remove();
        return shown.textContent.replace(/\d+:\d+|\u00ad/g, '');
      }),
    retry: () =>
      page.evaluate(() => {
        for (const button of document.querySelectorAll<HTMLElement>('main [role=alert] button')) {
          if (button.textContent === 'Erneut versuchen') button.click();
        }
      }),
    leave: () => {
      page.off('request', begin).off('requestfinished', end).off('requestfailed', end);
    },
  };
}

/** As the browser's own Back and Forward do. */
function walkTo(page: Page, address: string): Promise<void> {
  return page.evaluate((to) => {
    history.pushState(null, '', to);
    dispatchEvent(new PopStateEvent('popstate'));
  }, address);
}

const answersUnderWay = new WeakMap<Page, Set<Request>>();

/** What was asked before the server changes by itself must not come afterwards and count as fresh. */
export async function waitForResponses(page: Page): Promise<void> {
  // An answer that nobody reads to its end counts as under way for ever.
  const giveUpAt = Date.now() + 5000;
  while (answersUnderWay.get(page)?.size && Date.now() < giveUpAt) await page.waitForTimeout(20);
}

/** Loads the page anew: from now on its time can leap, and time-outs leap with it. */
export async function installFakeClock(page: Page): Promise<void> {
  const underWay = new Set<Request>();
  answersUnderWay.set(page, underWay);
  const end = (request: Request) => underWay.delete(request);
  page
    .on('request', (request) => underWay.add(request))
    .on('requestfinished', end)
    .on('requestfailed', end);
  const context = page.context();
  await context.clock.install();
  await context.addInitScript(() => {
    AbortSignal.timeout = (milliseconds) => {
      const controller = new AbortController();
      const reason = new DOMException('The time is up', 'TimeoutError');
      setTimeout(() => controller.abort(reason), milliseconds);
      return controller.signal;
    };
  });
  await page.reload();
}
