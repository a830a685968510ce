import type { Page } from '@playwright/test';
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { measureLineGaps } from '../src/field-work/splices/closure/measureLineGaps.ts';
import { expect, signIn, test } from './fixtures.ts';
import { fillAddress } from './screens.ts';

test.use({ viewport: { width: 1440, height: 900 } });

const A4 = { format: 'A4', margin: { top: '1cm', right: '1cm', bottom: '1cm', left: '1cm' } } as const;

test('on paper, the lines of a closure’s diagram end at the same tubes as on the screen', {
  tag: '@field-work',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  await signIn(page, 'crew1');
  await page.goto(`/projects/${project.id}/muffen/${muffe.id}/splice-map`);
  await page.getByRole('button', { name: 'Schema' }).click();
  await expect(page.locator('.curves g')).toHaveCount(14);
  const onScreen = await page.evaluate(measureLineGaps);
  expect(Math.max(...onScreen)).toBeLessThan(2);

  await page.evaluate(`matchMedia('print').addEventListener('change', ({ matches }) => {
    if (matches) globalThis.gapsOnPaper = (${measureLineGaps})();
  })`);
  const sheets = await readPrinted(page, A4);
  const onPaper: number[] = await page.evaluate('gapsOnPaper');
  expect(onPaper).toHaveLength(28);
  expect(Math.max(...onPaper)).toBeLessThan(2);
  // If the diagram were divided between two rows, the rows below would move away from their lines.
  expect(sheets.find((texts) => texts.includes('HK-Bd 1'))).toContain('HK-Bd 13');
  expect(await page.evaluate(measureLineGaps)).toEqual(onScreen);

  // The reserves belong below the last sheet's tubes, not across the tubes of the sheet before.
  const landscape = await readPrinted(page, { ...A4, landscape: true });
  expect(landscape.find((texts) => texts.includes('HK-Bd 14'))).toContain('Reserve anzeigen');
});

test('the printed topology shows all cabinets that the screen shows', { tag: '@views' }, async ({
  page,
  server,
}) => {
  await signIn(page, 'office');
  await page.goto(fillAddress({ address: './topology' }, server.store.records));
  const cabinets = page.locator('.topology-card.kvz');
  await expect(cabinets.last()).toBeInViewport({ ratio: 0.9 });
  const names = await cabinets.locator('.name').allTextContents();
  const place = await cabinets.last().boundingBox();
  for (const landscape of [false, true]) {
    const [paper = []] = await readPrinted(page, { ...A4, landscape });
    expect(names.filter((name) => !paper.includes(name))).toEqual([]);
  }
  expect(await cabinets.last().boundingBox()).toEqual(place);
});

test('no row of a printed splice plan is split between two pages', { tag: '@splice-plans' }, async ({
  page,
  server,
}) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/muffen/${muffe.id}/splice-map?onlineDetails=1`);
  await expect(page.getByRole('checkbox', { name: 'Spleißung ausgeführt' })).toHaveCount(14);
  for (const paper of await readPrinted(page, A4)) {
    const [beginnings, ends] = ['KVz-Kabel', 'Spleißung ausgeführt'].map(
      (part) => paper.filter((text) => text === part).length,
    );
    expect(beginnings).toBe(ends);
  }
});

/** Prints the page and returns the texts on each sheet. */
async function readPrinted(page: Page, options: Parameters<Page['pdf']>[0]): Promise<string[][]> {
  const task = getDocument({ data: new Uint8Array(await page.pdf(options)) });
  const file = await task.promise;
  const sheets: string[][] = [];
  for (let number = 1; number <= file.numPages; number += 1) {
    const { items } = await (await file.getPage(number)).getTextContent();
    sheets.push(items.map((item) => ('str' in item ? item.str : '')));
  }
  await task.destroy();
  return sheets;
}
