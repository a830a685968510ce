import type { Page } from '@playwright/test';
import { addTestPlan } from '../server/demo/addTestPlan.ts';
import { scanPage } from '../server/documents/scanPage.ts';
import { expect, signIn, test } from './fixtures.ts';

const print = { text: 'Bd 7 frei', x: 1700, y: 1200, size: 5 };
const sheet = { width: 3370, height: 2384, lines: [print], strokes: [[0, 0, 3370, 2384]] };
const scan = scanPage({ width: 842, height: 1191 });
const turned = async (page: Page) => {
  await expect(page.getByLabel('PDF ansehen', { exact: true }).last()).toHaveAttribute('aria-busy', 'false');
};
/** Value of the darkest pixel in a vertical line through the middle of the page. */
const darkest = (page: Page, number: number) =>
  page.getByLabel(`PDF-Seite ${number}`).evaluate((canvas: HTMLCanvasElement) => {
    const pixels = canvas.getContext('2d')?.getImageData(canvas.width / 2, 0, 1, canvas.height).data;
    return Math.min(...(pixels ?? [255]));
  });

test.describe('the document viewer on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, hasTouch: true, isMobile: true });

  test('draws a scanned A3 page instead of a blank one', { tag: '@documents' }, async ({ page, server }) => {
    const path = addTestPlan(server.store, [scan]);
    await signIn(page, 'crew1');
    await page.goto(path);
    await turned(page);
    expect(await darkest(page, 1)).toBeLessThan(150);
  });
});

test.describe('the document viewer on a desktop', () => {
  test.use({ viewport: { width: 1440, height: 900 }, deviceScaleFactor: 2 });

  test('draws the small print of an A0 sheet sharply, and a scanned A3 page instead of a blank one', {
    tag: '@documents',
  }, async ({ page, server }) => {
    const path = addTestPlan(server.store, [sheet, scan]);
    await signIn(page, 'office');
    await page.goto(path);
    await turned(page);
    for (let step = 0; step < 8; step += 1) await page.getByRole('button', { name: 'Vergrößern' }).click();
    await turned(page);
    // Pixels of the canvas for each CSS pixel.
    const sharpness = () =>
      page
        .locator('.pdf-paper div canvas')
        .evaluate((canvas: HTMLCanvasElement) => canvas.width / canvas.clientWidth);
    await expect.poll(sharpness).toBeGreaterThan(1.9);

    await page.getByLabel('Seite', { exact: true }).fill('2');
    await page.getByRole('button', { name: 'Ganze Seite' }).click();
    await turned(page);
    await expect.poll(() => darkest(page, 2)).toBeLessThan(150);
  });

  test('draws a page while the service doesn’t answer for the previous one', {
    tag: '@documents',
  }, async ({ page, server }) => {
    const path = addTestPlan(server.store, [scan, scan, scan, scan]);
    await signIn(page, 'office');
    await page.goto(path);
    await turned(page);
    // Pages 2 and 4 share no part of the file that is fetched at once.
    server.testControls.injectFault({ method: 'GET', path: '/file$', what: { type: 'NEVER_ANSWER' } });
    const asked = page.waitForRequest(/file$/);
    await page.getByLabel('Seite', { exact: true }).fill('2');
    await asked;
    await page.getByLabel('Seite', { exact: true }).fill('4');
    await turned(page);
  });
});
