import type { Page, Request } from '@playwright/test';
import { watchRequests } from './letPass.ts';

/** A screen with a fake clock, which `letPass` advances faster than real time. */
export interface OpenScreen {
  /** Requests that the screen has sent, each as method and path below "/api". */
  readonly requests: readonly string[];
  /**
   * Advances the clock, then waits until all requests are answered, except those in `unanswered`. Each is given as
   * method, path and number of earlier identical requests, such as "GET /auth/me 0".
   */
  readonly letPass: (milliseconds: number, unanswered?: readonly string[]) => Promise<void>;
  /** Returns the screen's text without status notices, times of day and soft hyphens. */
  readonly read: () => Promise<string>;
  /** Clicks each button that offers to load failed content again. */
  readonly retry: () => Promise<void>;
  /** Stops watching the page, which can then open another screen. */
  readonly leave: () => void;
}

/** `RELOAD` loads the whole application. `WALK` navigates within the running one, which is much faster. */
export type Way = 'RELOAD' | 'WALK';

/** Opens an address in a page that `installFakeClock` has prepared. */
export async function openScreen(page: Page, address: string, way: Way): Promise<OpenScreen> {
  const requests: string[] = [];
  const pending = new Map<Request, string>();
  const begin = (request: Request) => {
    const { pathname } = new URL(request.url());
    if (!pathname.startsWith('/api/')) return;
    const name = `${request.method()} ${pathname.slice('/api'.length)}`;
    pending.set(request, `${name} ${requests.filter((earlier) => earlier === name).length}`);
    requests.push(name);
  };
  const end = (request: Request) => pending.delete(request);
  const watch = () => page.on('request', begin).on('requestfinished', end).on('requestfailed', end);
  if (way === 'WALK') {
    // Goes through a page without a heading, so that the previous screen isn't mistaken for the next one.
    await walkTo(page, '/nowhere');
    await page.locator('main:not(:has(h1))').waitFor();
    watch();
    await walkTo(page, address);
  } else {
    // Reuses the page: a new one for each visit would take three times as long.
    await page.goto('about:blank');
    watch();
    await page.goto(address);
  }

  return {
    requests,
    letPass: async (milliseconds, unanswered = []) => {
      await page.clock.runFor(milliseconds);
      // A response that is never read to its end would count as in flight forever.
      const giveUpAt = Date.now() + 20_000;
      // Requests that follow from an answer are sent a moment later.
      for (let quietTimes = 0; quietTimes < 3; quietTimes += 1) {
        const isDrawing = await page.evaluate(async () => {
          await fetch('/favicon.svg');
          return document.querySelector('main .pdf-viewer[aria-busy=true]') !== null;
        });
        const isWaiting = [...pending.values()].some((name) => !unanswered.includes(name));
        if (Date.now() >= giveUpAt) continue;
        if (isWaiting) quietTimes = -1;
        else if (isDrawing && pending.size === 0) {
          // PDF pages are drawn in steps that wait for timers. Advancing the clock shortens these waits.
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

/** Navigates as the browser's Back and Forward do. */
function walkTo(page: Page, address: string): Promise<void> {
  return page.evaluate((to) => {
    history.pushState(null, '', to);
    dispatchEvent(new PopStateEvent('popstate'));
  }, address);
}

/** Reloads the page with a fake clock, which also controls the timeouts of requests. */
export async function installFakeClock(page: Page): Promise<void> {
  const context = page.context();
  watchRequests(context);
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
