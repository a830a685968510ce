import type { Page } from 'playwright';

declare global {
  interface Window {
    nextPaint: Promise<number>;
  }
}

/**
 * Takes the milliseconds from an event until the frame that shows its effect: another text in a field, or an element that
 * wasn't there. The act brings the event about.
 */
export async function timePaint(
  page: Page,
  event: 'click' | 'keydown',
  selector: string,
  act: () => Promise<void>,
): Promise<number> {
  await page.evaluate(
    ([type, changed]) => {
      const read = () => {
        const element = document.querySelector(changed);
        return element instanceof HTMLInputElement ? element.value : element !== null;
      };
      const former = read();
      window.nextPaint = new Promise((resolve) => {
        document.addEventListener(
          type,
          ({ timeStamp }) => {
            requestAnimationFrame(function look() {
              if (read() === former) requestAnimationFrame(look);
              else setTimeout(() => resolve(performance.now() - timeStamp));
            });
          },
          { capture: true, once: true },
        );
      });
    },
    [event, selector] as const,
  );
  await act();
  return await page.evaluate(() => window.nextPaint);
}
