import type { Page } from '@playwright/test';
import { expect, signIn, test } from './fixtures.ts';
import { fillAddress } from './screens.ts';

test.use({ viewport: { width: 1440, height: 900 } });

const evsLine = 'EVS 70, PoP Nord';

test('values that the office has read in a plan count towards its recognition quality once they are confirmed', {
  tag: '@documents',
}, async ({ page, server }) => {
  const open = (tab: string) =>
    page.goto(fillAddress({ address: `/projects/Birkenpark/documents/C?tab=${tab}` }, server.store.records));
  const rateOfEvs = page.getByRole('rowgroup').filter({ hasText: 'EVS' });

  await signIn(page, 'office');
  await open('quality');
  await expect(page.getByText('Bestätigte Referenzen: 3.')).toBeVisible();
  await expect(rateOfEvs).toBeHidden();

  await open('reference');
  await drawArea(page);
  await expect(page.getByText('Bereich auf Seite 1 ausgewählt')).toBeVisible();
  await page.getByRole('button', { name: 'Eintrag anlegen' }).click();
  await page.getByLabel('Objekttyp').first().selectOption('EVS');
  await page.getByLabel('Bezeichnung', { exact: true }).fill('EVS 70');
  await page.getByLabel('Originalwert aus dem PDF').fill(evsLine);
  await page.getByLabel('Verknüpfte Bezeichnungen').pressSequentially('PoP Nord; HK 9');
  const number = page.getByRole('group', { name: 'Nummer' }).getByLabel('Wert');
  await number.fill('7o');
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  await expect(page.getByRole('alert')).toBeVisible();
  await number.fill('70');
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  const row = page.getByRole('listitem').filter({ hasText: evsLine });
  await expect(row.getByText('Bestätigt')).toBeVisible();
  const stored = [...server.store.records.projects.values()].flatMap(({ referenceData }) => [
    ...referenceData.values(),
  ]);
  expect(stored.find(({ designation }) => designation === 'EVS 70')).toMatchObject({
    normalized: { number: 70 },
    related: ['PoP Nord', 'HK 9'],
  });

  await page.getByRole('tab', { name: 'Erkennungsqualität' }).click();
  await expect(page.getByText('Bestätigte Referenzen: 4.')).toBeVisible();
  await expect(rateOfEvs).toContainText('100,0 %');
});

/** Draws a rectangle on the shown page. */
async function drawArea(page: Page) {
  await page.getByRole('button', { name: 'Bereich auswählen' }).click();
  const paper = page.locator('.workspace-document canvas').first();
  await expect(paper).toBeVisible();
  const box = await paper.boundingBox();
  if (!box) throw new Error('The page isn’t drawn');
  await page.mouse.move(box.x + box.width * 0.2, box.y + 150);
  await page.mouse.down();
  await page.mouse.move(box.x + box.width * 0.6, box.y + 200, { steps: 4 });
  await page.mouse.up();
}
