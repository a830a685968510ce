import type { Locator, Page } from 'playwright';

declare global {
  interface Window {
    nextPaint: Promise<number>;
  }
}

/**
 * Takes the milliseconds from an event until the frame that shows its effect: another value of a field, box or button, or an
 * element that wasn't there. The act brings the event about.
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

        // Whatever changes it changes something else, too, or is the browser's own answer: asking in each frame would slow it.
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
            // The frame counts, not what the page goes on with after it.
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
