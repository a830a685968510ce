import type { Locator, Page } from 'playwright';

declare global {
  interface Window {
    nextPaint: Promise<number>;
  }
}

/**
 * Measures the milliseconds from an event to the frame that shows its effect: a new value of a field, checkbox or
 * button, or an element that didn't exist. `act` triggers the event.
 */
export async function timePaint(
  page: Page,
  event: 'click' | 'keydown',
  changed: Locator | string,
  act: () => Promise<void>,
): Promise<number> {
  const target = typeof changed === 'string' ? changed : await changed.elementHandle();
  await page.evaluate(
    ([type, changing]) => {
      const read = () => {
        const element = typeof changing === 'string' ? document.querySelector(changing) : changing;
        if (!(element instanceof HTMLInputElement))
          return element?.getAttribute('aria-pressed') ?? element !== null;
        return element.type === 'checkbox' ? element.checked : element.value;
      };
      const former = read();
      window.nextPaint = new Promise((resolve) => {
        document.addEventListener(type, ({ timeStamp }) => look(timeStamp), { capture: true, once: true });

        // A new value is either set by the browser itself right after the event, or comes with a change of the DOM.
        // Checking in each frame instead would slow the page down.
        function look(start: number) {
          const observer = new MutationObserver(check);
          observer.observe(document, {
            subtree: true,
            childList: true,
            attributes: true,
            characterData: true,
          });
          setTimeout(check);

          function check() {
            if (read() === former) return;
            observer.disconnect();
            // Only the time until this frame counts, not what the page does after it.
            requestAnimationFrame(() =>
              scheduler.postTask(() => resolve(performance.now() - start), { priority: 'user-blocking' }),
            );
          }
        }
      });
    },
    [event, target] as const,
  );
  await act();
  return await page.evaluate(() => window.nextPaint);
}
