import type { Locator, Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { startServer } from '../server/startServer.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';
import { fillAddress } from './screens.ts';

test.use({ serviceWorkers: 'allow' });

const inspectorOf = (page: Page) => page.getByRole('region', { name: 'Knoteninspektor' });
const cardOf = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test.describe('the topology on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

  test('leads from a cabinet with an undelivered checklist item to its POP, without a network', {
    tag: '@views',
  }, async ({ page, server }) => {
    await signIn(page, 'crew1');
    await goOffline(page);
    await page.goto(fillAddress({ address: './kvz/*/checklist' }, server.store.records));
    await page.getByRole('checkbox', { name: 'Kabelmontage' }).tap();
    await expect(page.getByRole('checkbox', { name: 'Kabelmontage' })).toBeChecked();
    await page.goto(fillAddress({ address: './' }, server.store.records));
    await page.getByRole('link', { name: 'Topologie' }).tap();

    await page.getByRole('searchbox', { name: 'PoP / SCH' }).fill('Lindenallee 1');
    await page
      .getByRole('button', { name: /^KVz 1\b/ })
      .first()
      .tap();
    const inspector = inspectorOf(page);
    await expect(inspector.getByRole('heading', { name: 'KVz 1' })).toBeInViewport({ ratio: 1 });
    await inspector.getByRole('tab', { name: 'Checkliste' }).tap();
    const ticked = inspector.getByRole('listitem').filter({ hasText: 'Kabelmontage' });
    await expect(ticked.getByText('Ausstehend')).toBeVisible();

    await inspector.getByRole('tab', { name: 'Übersicht' }).tap();
    await inspector.getByRole('button', { name: 'S1 · M1' }).tap();
    await expect(inspector.getByRole('heading', { name: 'S1 · M1' })).toBeVisible();
    await inspector.getByRole('button', { name: 'PoP Aue' }).tap();
    await expect(inspector.getByRole('heading', { name: 'PoP Aue' })).toBeVisible();
    await inspector.getByRole('button', { name: 'Schließen' }).tap();

    const card = cardOf(page, 'PoP PoP Aue');
    await card.scrollIntoViewIfNeeded();
    const before = await placeOf(card);
    const beside = { x: before.x + before.width / 2, y: before.y + before.height + 60 };
    await moveFingers(page, [beside], [{ x: beside.x - 50, y: beside.y - 40 }]);
    await expect.poll(async () => (await placeOf(card)).x).toBeCloseTo(before.x - 50, 0);
    expect((await placeOf(card)).y).toBeCloseTo(before.y - 40, 0);

    // Both fingers touch the card, which must not select it.
    const { x, y, width, height } = await placeOf(card);
    const finger = (part: number) => ({ x: x + width * part, y: y + height / 2 });
    await moveFingers(page, [finger(0.3), finger(0.7)], [finger(0.1), finger(0.9)]);
    await expect.poll(async () => (await placeOf(card)).width).toBeGreaterThan(width * 1.5);
    await expect(inspector).toBeHidden();
  });
});

test.describe('the topology on a desktop', () => {
  test.use({ viewport: { width: 1440, height: 900 } });

  test('leads from a cabinet to its POP by keyboard alone', { tag: '@views' }, async ({ page, server }) => {
    const press = (...keys: readonly string[]) => pressAll(page, keys);
    await signIn(page, 'crew1');
    await goOffline(page);
    await page.goto(fillAddress({ address: './kvz/*/checklist' }, server.store.records));
    await tabTo(page.getByRole('checkbox', { name: 'Kabelmontage' }));
    await press('Space');
    await expect(page.getByRole('checkbox', { name: 'Kabelmontage' })).toBeChecked();
    await page.goto(fillAddress({ address: './topology' }, server.store.records));

    await tabTo(page.getByRole('searchbox'));
    await page.keyboard.type('Lindenallee 1');
    await press('Tab', 'Enter');
    const inspector = inspectorOf(page);
    await expect(inspector.getByRole('heading', { name: 'KVz 1' })).toBeVisible();
    await expect(inspector.getByRole('button', { name: 'Schließen' })).toBeFocused();
    await tabTo(inspector.getByRole('tab', { name: 'Checkliste' }));
    await press('Enter');
    const ticked = inspector.getByRole('listitem').filter({ hasText: 'Kabelmontage' });
    await expect(ticked.getByText('Ausstehend')).toBeVisible();
    await tabTo(inspector.getByRole('tab', { name: 'Übersicht' }), 'Shift+Tab');
    await press('Enter');
    for (const name of ['S1 · M1', 'PoP Aue']) {
      await tabTo(inspector.getByRole('button', { name }));
      await press('Enter');
      await expect(inspector.getByRole('heading', { name })).toBeVisible();
    }
    await expect(inspector.getByRole('button', { name: 'Schließen' })).toBeFocused();
    await press('Enter');
    await expect(inspector).toBeHidden();

    // Back in the drawing, the arrow keys move from card to card along the cables.
    await expect(cardOf(page, 'PoP PoP Aue')).toBeFocused();
    await press('ArrowRight');
    const closure = page.locator('.topology-card:focus');
    await expect(closure).toHaveAccessibleName(/^MUFFE/);
    await expect(closure).toBeInViewport({ ratio: 1 });
    const { width } = await placeOf(closure);
    await press('Enter', 'Enter');
    await expect(closure).toBeFocused();
    await tabTo(page.getByRole('button', { name: 'Vergrößern' }), 'Shift+Tab');
    await press('Enter');
    await expect
      .poll(async () => (await placeOf(page.locator('.topology-card').first())).width)
      .toBeGreaterThan(width);
  });
});

test('the signs of the topology can be told apart in high-contrast modes', { tag: '@views' }, async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await page.emulateMedia({ forcedColors: 'active' });
  await signIn(page, 'office');
  await page.goto(fillAddress({ address: './topology' }, server.store.records));
  const sign = page.getByRole('complementary', { name: 'Ebenen' }).locator('.topology-status').first();
  const looks = new Set<string>();
  // Changed in place, since the signs of two rows may differ by their antialiasing.
  for (const status of ['COMPLETED', 'IN_PROGRESS', 'ISSUES', 'NOT_STARTED']) {
    await sign.evaluate((element, shown) => element.setAttribute('data-status', shown), status);
    looks.add((await sign.screenshot()).toString('base64'));
  }
  await sign.evaluate((element) => element.style.setProperty('opacity', '0'));
  looks.add((await sign.screenshot()).toString('base64'));
  expect(looks.size).toBe(5);
});

test('the topology of a large project shows how many of its objects are on the device', {
  tag: '@views',
}, async ({ browser }) => {
  const server = await startServer({ forTests: true });
  const { projects } = server.store.records;
  const project = findDemoRecord(projects, 'name', 'Dorfring');
  for (const id of projects.keys()) if (id !== project.id) projects.delete(id);
  const context = await browser.newContext({ baseURL: server.address, locale: 'de-DE' });
  const page = await context.newPage();
  await signIn(page, 'crew1');
  await goOffline(page);
  await page.goto(`/projects/${project.id}/topology`);
  await expect(page.getByText('Offline-Objekte: 200 von 213')).toBeVisible();
  await context.close();
  await server.close();
});

interface Point {
  readonly x: number;
  readonly y: number;
}

async function placeOf(card: Locator) {
  const place = await card.boundingBox();
  if (!place) throw new Error('The card isn’t drawn');
  return place;
}

/** Puts fingers down, moves them in several steps and lifts them. */
async function moveFingers(page: Page, from: readonly Point[], to: readonly Point[]) {
  const fingers = await page.context().newCDPSession(page);
  const steps = 5;
  const at = (step: number) =>
    from.map(({ x, y }, id) => {
      const end = to[id] ?? { x, y };
      return { id, x: x + ((end.x - x) * step) / steps, y: y + ((end.y - y) * step) / steps };
    });
  await fingers.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) });
  for (let step = 1; step <= steps; step += 1) {
    await fingers.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(step) });
  }
  await fingers.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await fingers.detach();
}

async function pressAll(page: Page, keys: readonly string[]) {
  for (const key of keys) await page.keyboard.press(key);
}

/** Presses the key until the element has the focus. */
async function tabTo(wanted: Locator, key = 'Tab') {
  const page = wanted.page();
  await wanted.waitFor();
  for (let step = 0; step < 80; step += 1) {
    if (await wanted.evaluate((element) => element === document.activeElement)) return;
    await page.keyboard.press(key);
  }
  throw new Error(`No way to ${wanted} by keyboard`);
}
