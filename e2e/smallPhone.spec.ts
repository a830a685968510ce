import { findDemoRecord } from '../server/findDemoRecord.ts';
import { installLeaps, openScreen } from './openScreen.ts';
import { expect, signIn, test } from './road.ts';
import { fillAddress, screens } from './screens.ts';

const longWord = 'Glasfaserhausanschluss'.repeat(10).slice(0, 200);

test.use({ viewport: { width: 360, height: 740 }, locale: 'ru-RU' });

// The narrowest case: Russian on a small phone with large text, and names and links that nobody has shortened.
for (const login of ['crew2', 'office']) {
  test(`nothing leaves the screen of a small phone, for ${login}`, { tag: '@app' }, async ({
    page,
    context,
    server,
  }) => {
    test.setTimeout(300_000);
    const { projects, users } = server.store.records;
    // The office opens the crew's screens too, and sees more on them.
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

    const session = await context.newCDPSession(page);
    await session.send('Page.setFontSizes', { fontSizes: { standard: 21 } });
    await page.goto('/login');
    await expect(page.getByTestId('login-input')).toBeVisible();
    expect.soft(await page.evaluate(findOutside), 'login').toEqual([]);
    await signIn(page, login);
    await installLeaps(page);
    for (const address of addresses) {
      const opened = await openScreen(page, address, 'WALK');
      await expect(async () => {
        await opened.letPass(1000);
        await expect(page.getByRole('heading', { level: 1 })).toBeVisible({ timeout: 1000 });
      }).toPass();
      await opened.letPass(1000);
      expect.soft(await page.evaluate(findOutside), address).toEqual([]);
      opened.leave();
    }
  });
}

/** Runs in the page: what stands beside the screen or is wider than its own box, unless it lies in a row that scrolls or a drawing that one moves. */
function findOutside(): string[] {
  const { clientWidth, scrollWidth } = document.documentElement;
  const found = scrollWidth > clientWidth ? [`page: ${scrollWidth} px`] : [];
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
