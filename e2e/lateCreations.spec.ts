import type { Page, Request } from '@playwright/test';
import { expect, signIn, test } from './fixtures.ts';
import { letPass } from './letPass.ts';

const unconfirmed = (page: Page) => page.getByText('Der Server hat noch nichts bestätigt');
const notStored = (page: Page) => page.getByText('Nicht gespeichert');
const alike = (page: Page) => page.getByRole('status').filter({ hasText: '2 gleiche Einträge: „DR 7“' });

test('a drum created twice, by a retry and the late first request, is reported on the next screen with a link to both', {
  tag: '@admin',
}, async ({ page }) => {
  await fillDrum(page);
  const arrive = await holdNext(page);
  await sendInVain(page);
  await save(page);
  await expect(page.getByText('Änderungen gespeichert.')).toBeVisible();
  await expect(drums(page)).toHaveCount(1);

  await page.getByRole('link', { name: 'Start', exact: true }).click();
  await arrive();
  await letPass(page, 11_000);
  await alike(page).getByRole('link', { name: 'Öffnen' }).click();
  await expect(drums(page)).toHaveCount(2);
  await alike(page).getByRole('button', { name: 'Schließen' }).click();
  await expect(alike(page)).toHaveCount(0);
});

test('a drum created twice by two late requests is reported', { tag: '@admin' }, async ({ page }) => {
  await fillDrum(page);
  const arriveFirst = await holdNext(page);
  await sendInVain(page);
  const arriveSecond = await holdNext(page);
  await sendInVain(page);
  await arriveFirst();
  await letPass(page, 4000);
  await expect(drums(page)).toHaveCount(1);
  await expect(unconfirmed(page)).toHaveCount(0);
  await arriveSecond();
  await letPass(page, 11_000);
  await expect(alike(page)).toBeVisible();
  await expect(drums(page)).toHaveCount(2);
});

test('a drum that arrives late, after another one was saved instead, is reported', { tag: '@admin' }, async ({
  page,
}) => {
  await fillDrum(page);
  const arrive = await holdNext(page);
  await sendInVain(page);
  await page.getByLabel('Trommel-Nr.').fill('DR 8');
  await save(page);
  await expect(page.getByText('Änderungen gespeichert.')).toBeVisible();
  await expect(drums(page)).toHaveCount(0);
  await arrive();
  await letPass(page, 11_000);
  await expect(page.getByText('Schon angelegt: „DR 7“')).toBeVisible();
  await expect(drums(page)).toHaveCount(1);
});

test('a drum that never arrives is reported as not saved, soon after a broken connection and later after a timeout', {
  tag: '@admin',
}, async ({ page, server }) => {
  await fillDrum(page);
  await holdNext(page);
  await sendInVain(page);
  await letPass(page, 120_000);
  await expect(notStored(page)).toBeVisible();
  await expect(unconfirmed(page)).toHaveCount(0);

  await page.getByLabel('Trommel-Nr.').fill('DR 9');
  server.testControls.injectFault({ path: '/materials', times: 99, what: { type: 'HANG_UP' } });
  await save(page);
  const away = page.locator('form').getByText('Der Server ist nicht erreichbar');
  await expect(away).toBeVisible();
  server.testControls.calm();
  await letPass(page, 31_000);
  await expect(notStored(page)).toBeVisible();
  await expect(away).toHaveCount(0);
});

const drums = (page: Page) => page.locator('.stock-drums > li').filter({ hasText: 'DR 7' });
const save = (page: Page) => page.getByRole('button', { name: 'Speichern' }).first().click();

async function fillDrum(page: Page) {
  await page.clock.install();
  await signIn(page, 'office');
  await page.goto('/materials');
  await page.getByRole('button', { name: 'Kabeltrommel hinzufügen' }).click();
  await page.getByLabel('Trommel-Nr.').fill('DR 7');
  await page.getByLabel('Anfangslänge (m)').fill('1000');
}

async function sendInVain(page: Page) {
  const sent = page.waitForRequest(
    (request) => request.method() === 'POST' && request.url().endsWith('/drums'),
  );
  await save(page);
  const held = await sent;
  await letPass(page, 12_500, (request) => request !== held);
  await expect(unconfirmed(page)).toBeVisible();
}

/**
 * Holds back the next request that creates a drum, as a slow proxy would. Returns a function that delivers it late.
 */
async function holdNext(page: Page): Promise<() => Promise<void>> {
  let held: Request | undefined;
  const hold = (route: { request: () => Request }) => {
    held = route.request();
  };
  await page.route('**/api/materials/drums', hold, { times: 1 });
  return async () => {
    if (!held) throw new Error('Nothing was sent');
    const data = held.postData() ?? '';
    const answer = await page.request.post(held.url(), { headers: await held.allHeaders(), data });
    expect(answer.ok()).toBe(true);
  };
}
