import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { expect, signIn, test } from './fixtures.ts';
import { installFakeClock, type OpenScreen, openScreen } from './openScreen.ts';
import { fillAddress, screens } from './screens.ts';

const longWord = 'Glasfaserhausanschluss'.repeat(10).slice(0, 200);

test.use({ viewport: { width: 360, height: 740 }, locale: 'ru-RU' });

// The narrowest case: Russian texts in a large font on a small phone, with very long names and links.
for (const login of ['crew2', 'office']) {
  test(`all content fits the screen of a small phone, for ${login}`, { tag: '@app' }, async ({
    page,
    context,
    server,
  }) => {
    test.setTimeout(600_000);
    const { companies, projects, users } = server.store.records;
    // The office opens the crew's screens, too, and sees more on them.
    const own = screens.filter((screen) => login === 'office' || screen.login === 'crew1');
    const addresses = new Set(own.map((screen) => fillAddress(screen, server.store.records)));
    const project = findDemoRecord(projects, 'name', 'Auenviertel');
    const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
    project.name = longWord;
    kvz.number = longWord.slice(0, 100);
    kvz.address = longWord;
    for (const pop of project.pops.values()) Object.assign(pop, { designation: longWord, address: longWord });
    const park = findDemoRecord(projects, 'name', 'Birkenpark');
    for (const cable of park.cables.values()) cable.cableDesignation = longWord.slice(0, 47);
    for (const comment of project.comments.values()) comment.text = `https://${longWord}`;
    findDemoRecord(users, 'login', 'office').languageMode = 'ru';
    // Makes the stock low for every fibre count, so that each tile of the overview shows a warning.
    for (const { drums } of companies.values()) {
      for (const drum of drums.values()) Object.assign(drum, { status: 'ACTIVE', initialMeters: 100 });
    }

    const session = await context.newCDPSession(page);
    await session.send('Page.setFontSizes', { fontSizes: { standard: 21 } });
    await page.goto('/login');
    await expect(page.getByTestId('login-input')).toBeVisible();
    expect.soft(await page.evaluate(findOutside), 'login').toEqual([]);
    await signIn(page, login);
    await installFakeClock(page);
    // Buttons can open sections and dialogs, but must not change data that a later screen shows.
    await page.route('**/api/**', (route) =>
      route.request().method() === 'GET' ? route.continue() : route.fulfill({ status: 403, json: {} }),
    );
    const pressed = new Set<string>();
    for (const address of addresses) {
      for (let isDone = false; !isDone; ) {
        const opened = await openScreen(page, address, 'WALK');
        await expect(async () => {
          await opened.letPass(1000);
          await expect(page.getByRole('heading', { level: 1 })).toBeVisible({ timeout: 1000 });
        }).toPass();
        await opened.letPass(1000);
        expect.soft(await page.evaluate(findOutside), address).toEqual([]);
        isDone = await pressWhatIsNew(page, opened, pressed, address);
        opened.leave();
      }
    }
  });
}

test('targets in signal paths, the history and reports are large enough for gloves', { tag: '@app' }, async ({
  page,
  server,
}) => {
  await signIn(page, 'office');
  for (const address of ['./kvz/*/trace', './history', './reports']) {
    await page.goto(fillAddress({ address }, server.store.records));
    const targets = page
      .locator('main :is(.route-steps, .history-row, .reports) :is(a, button, summary)')
      .filter({ visible: true });
    await expect(targets.first()).toBeVisible();
    expect(await targets.evaluateAll(findSmall), address).toEqual([]);
  }
});

test('the open keyboard of a phone in landscape leaves space for the input', { tag: '@app' }, async ({
  page,
  server,
}) => {
  await signIn(page, 'office');
  await page.setViewportSize({ width: 740, height: 170 });
  await page.goto(fillAddress({ address: './kvz/new' }, server.store.records));
  const field = page.locator('main form input').last();
  await field.focus();
  expect(await field.evaluate(isUncovered)).toBe(true);
});

test('title and buttons of a dialog leave space for the input, however large the text is', {
  tag: '@app',
}, async ({ page, context, server }) => {
  const session = await context.newCDPSession(page);
  await signIn(page, 'crew1');
  for (const standard of [16, 24, 32]) {
    await session.send('Page.setFontSizes', { fontSizes: { standard } });
    await page.setViewportSize({ width: 360, height: 740 });
    await page.goto(fillAddress({ address: './muffen/M1/checklist' }, server.store.records));
    await page.getByTestId('muffe-checklist-cable-length-btn').click();
    const field = page.getByTestId('muffe-cable-marker-b');
    await field.focus();
    // With an open keyboard, a phone has about these heights left.
    for (const height of [250, 350, 450, 550]) {
      await page.setViewportSize({ width: 360, height });
      await page.keyboard.type('1');
      await expect.poll(() => field.evaluate(isUncovered), `${standard} px, ${height} px`).toBe(true);
    }
  }
});

test('tabs with large text fit a small phone', { tag: '@app' }, async ({ page, context, server }) => {
  const session = await context.newCDPSession(page);
  await session.send('Page.setFontSizes', { fontSizes: { standard: 32 } });
  await signIn(page, 'office'); // in German, which has the longest words
  for (const address of ['/offline?screen=conflicts', './splices']) {
    await page.goto(fillAddress({ address }, server.store.records));
    const tabs = page.getByRole('tab');
    await expect(tabs.first()).toBeVisible();
    const rights = await tabs.evaluateAll((all) => all.map((tab) => tab.getBoundingClientRect().right));
    expect(Math.max(...rights), address).toBeLessThanOrEqual(360);
  }
});

test('nothing covers the lines of a printed page', { tag: '@app' }, async ({ page, server }) => {
  await signIn(page, 'office');
  await page.goto(fillAddress({ address: '/projects/import/Lindenhof' }, server.store.records));
  await expect(page.locator('.import-footer')).toBeVisible();
  await page.emulateMedia({ media: 'print' });
  for (const width of [700, 1000]) {
    await page.setViewportSize({ width, height: 1000 });
    expect(await page.evaluate(findPinned)).toEqual([]);
  }
});

test('selects and time fields are as high as text fields even if, as in Safari, their minimum height is replaced', {
  tag: '@app',
}, async ({ page }) => {
  await signIn(page, 'office');
  await page.goto('/cloud-storage');
  const heightOf = async (field: string) => (await page.locator(field).first().boundingBox())?.height;
  await expect(page.locator('input[type="time"]')).toBeVisible();
  await page.evaluate(() => {
    const sheet = new CSSStyleSheet();
    sheet.replaceSync('select, input[type="time"] { min-height: 29px !important; }');
    document.adoptedStyleSheets = [sheet];
  });
  expect([await heightOf('select'), await heightOf('input[type="time"]')]).toEqual([48, 48]);
});

/** Runs in the page. Whether the middle of the field is visible. */
function isUncovered(field: Element): boolean {
  const { left, top, height } = field.getBoundingClientRect();
  return document.elementFromPoint(left + 20, top + height / 2) === field;
}

/** Runs in the page. Lists visible elements that stay in position while the page scrolls. */
function findPinned(): string[] {
  return [...document.querySelectorAll('body :not(.content-link)')].flatMap((element) => {
    const { position, top, bottom } = getComputedStyle(element);
    const isPinned = position === 'fixed' || (position === 'sticky' && (top !== 'auto' || bottom !== 'auto'));
    return isPinned && element.checkVisibility() ? [element.className] : [];
  });
}

/** Runs in the page. Lists targets that react on less than 48 px, since they are too small or partly covered. */
function findSmall(targets: Element[]): string[] {
  return targets.flatMap((target) => {
    target.scrollIntoView({ block: 'center' });
    const { left, top, width, height } = target.getBoundingClientRect();
    const isHit = (y: number) => target.contains(document.elementFromPoint(left + width / 2, top + y));
    const isLarge = width >= 48 && height >= 48 && isHit(1) && isHit(height / 2) && isHit(47);
    return isLarge ? [] : [`${target.textContent}: ${width} × ${height} px`];
  });
}

/**
 * Opens all sections, forms and dialogs that no earlier screen had. Returns false if that has led to another
 * screen.
 */
async function pressWhatIsNew(
  page: Page,
  opened: OpenScreen,
  pressed: Set<string>,
  address: string,
): Promise<boolean> {
  const { pathname } = new URL(page.url());
  for (;;) {
    const name = await page.evaluate(pressNext, [...pressed]);
    if (name) {
      pressed.add(name);
      await opened.letPass(300);
      if (new URL(page.url()).pathname !== pathname) return false;
      expect.soft(await page.evaluate(findOutside), `${address}, after ${name}`).toEqual([]);
    } else {
      const dialogs = await page.locator('dialog[open]').count();
      if (dialogs === 0) return true;
      await page.keyboard.press('Escape');
      await opened.letPass(300);
      if ((await page.locator('dialog[open]').count()) === dialogs) return true;
    }
  }
}

/** Runs in the page. Clicks the first element that isn't in `pressed`, and returns its kind and text. */
function pressNext(pressed: readonly string[]): string | undefined {
  const place = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.querySelector('main');
  const presses = 'summary, button:enabled, label:has(> [type=checkbox]:enabled)';
  for (const element of place?.querySelectorAll<HTMLElement>(presses) ?? []) {
    const words = element.textContent.replace(/[\d\s]+/g, ' ').slice(0, 40);
    const name = `${element.tagName} ${element.className} ${words}`;
    if (element.getBoundingClientRect().width <= 1 || pressed.includes(name)) continue;
    element.click();
    return name;
  }
  return undefined;
}

/**
 * Runs in the page. Lists elements that leave the screen and buttons with cut-off text, except in scrollable rows
 * and in the topology's drawing.
 */
function findOutside(): string[] {
  const { clientWidth, scrollWidth } = document.documentElement;
  const found = scrollWidth > clientWidth ? [`page: ${scrollWidth} px`] : [];
  for (const box of document.querySelectorAll('main, .modal')) {
    if (box.scrollWidth > box.clientWidth) found.push(`${box.className}: ${box.scrollWidth} px`);
  }
  for (const element of document.querySelectorAll('h1, h2, p, li, a, button, label, input, summary')) {
    const { left, right, width } = element.getBoundingClientRect();
    const isOutside = left < 0 || right > clientWidth + 1;
    const isCut = element.matches('button, summary') && element.scrollWidth > element.clientWidth + 1;
    if (width <= 1 || (!isOutside && !isCut) || isInMovedPart(element)) continue;
    found.push(`${element.tagName}: ${element.textContent?.slice(0, 60)}`);
  }
  return found;

  function isInMovedPart(element: Element): boolean {
    if (element.closest('.topology-canvas')) return true;
    for (let box = element.parentElement; box; box = box.parentElement) {
      if (box.scrollWidth > box.clientWidth && getComputedStyle(box).overflowX === 'auto') return true;
    }
    return false;
  }
}
