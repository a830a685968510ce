import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { StartedServer } from '../server/startServer.ts';
import { describeCables } from './describeCables.ts';
import { expect, goOffline, signIn, startSite, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow' });

test.use({ hasTouch: true });

test('work recorded online at a closure, with one failed request, has the same result as work recorded offline', {
  tag: '@objects',
}, async ({ page, browser, server }) => {
  test.setTimeout(120_000);
  const here = findClosure(server, 'M2');
  await signIn(page, 'crew1');
  await page.goto(`${here.path}/checklist?onlineDetails=1`);
  await tickAndChoose(page, ['Muffenmontage', 'Kabelmontage']);
  const dialog = await readCable(page);
  server.testControls.injectFault({
    method: 'PATCH',
    path: '/ends/B$',
    what: { type: 'REFUSE', status: 500 },
  });
  await dialog.getByTestId('muffe-cable-length-save').tap();
  await expect(dialog.getByRole('alert')).toBeVisible();
  await expect(dialog.getByTestId('muffe-cable-marker-b')).toHaveValue('170,5');
  await saveCable(page);

  const twin = await startSite();
  const onTwin = await browser.newContext({ baseURL: twin.address, locale: 'de-DE', hasTouch: true });
  const offline = await onTwin.newPage();
  const there = findClosure(twin, 'M2');
  await signIn(offline, 'crew3');
  await goOffline(offline);
  await offline.goto(`${there.path}/checklist`);
  await tickAndChoose(offline, ['Muffe montiert', 'Kabel montiert']);
  await readCable(offline);
  await saveCable(offline);
  await onTwin.setOffline(false);
  await expect.poll(() => describeClosure(there), { timeout: 30_000 }).toEqual(describeClosure(here));
  expect(here.muffe).toMatchObject({ installedCassettes: 12, checklist: [{ completed: true }, {}] });
  await onTwin.close();
  await twin.close();
});

test('a comment opened from a checklist item refers to that item, one opened from the overview to none', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { path, project, muffe } = findClosure(server, 'M2');
  await signIn(page, 'crew1');
  await page.goto(`${path}/checklist?onlineDetails=1`);
  const item = page.getByRole('listitem').filter({ hasText: 'Kabelmontage' });
  await item.getByRole('button', { name: 'Kommentar hinzufügen' }).tap();
  await expect(page.getByLabel('Bezug')).toHaveValue('checklist:CABLE');
  // The answer gets lost. The stored comment must appear exactly once, without another tap.
  server.testControls.injectFault({ method: 'POST', path: '/comments$', what: { type: 'LOSE_ANSWER' } });
  await page.getByRole('textbox', { name: 'Kommentar' }).fill('Kabel sitzt fest.');
  await page.getByRole('button', { name: 'Kommentar hinzufügen' }).tap();
  const comment = page.getByRole('listitem').filter({ hasText: 'Kabel sitzt fest.' });
  await expect(comment).toContainText('Jonas Beck');
  await expect(comment).toContainText('Kabelmontage');
  const stored = [...project.comments.values()].filter(({ objectId }) => objectId === muffe.id);
  expect(stored.filter(({ text }) => text === 'Kabel sitzt fest.')).toMatchObject([
    { checklistCode: 'CABLE' },
  ]);

  await page.goto(`${path}?onlineDetails=1`);
  await page.getByTestId('muffe-tile-comments').tap();
  await expect(page.getByLabel('Bezug')).toHaveValue('');
});

test('a house distribution has no splices, and its directions are read-only', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { path } = findClosure(server, 'M3');
  await signIn(page, 'crew1');
  await page.goto(`${path}?onlineDetails=1`);
  const tiles = page.getByTestId('muffe-menu-grid').getByRole('link');
  await expect(tiles).toHaveCount(5);
  await expect(page.getByTestId('muffe-tile-splice-map')).toHaveCount(0);
  await expect(page.getByText('Spleißfortschritt')).toHaveCount(0);
  await page.getByTestId('muffe-tile-works').tap();
  await expect(page.getByRole('listitem').filter({ hasText: 'Altkabel 7' })).toContainText('48 Fs');
  await expect(page.getByRole('main').getByRole('checkbox')).toHaveCount(0);
  await page.goto(`${path}/splice-map?onlineDetails=1`);
  await expect(page.getByRole('heading', { name: 'S2 · M3' })).toBeVisible();
  await expect(page.getByText('Spleißplan')).toHaveCount(0);
  await page.goto(`${path}/details?onlineDetails=1`);
  await expect(page.getByRole('alert')).toHaveText(/keine Berechtigung/);
  // The topology links to this page.
  await page.goto(`${path}/splice-map`);
  await expect(page.getByRole('heading', { name: 'S2 · M3' })).toBeVisible();
  await expect(page.getByRole('main').getByRole('link', { name: 'Checkliste' })).toBeVisible();
});

async function tickAndChoose(page: Page, items: readonly string[]) {
  for (const name of [...items, '12 Kassetten']) {
    const box = page.getByRole('checkbox', { name: new RegExp(`^${name}`) });
    await box.tap();
    // A checked item stays in position and can be unchecked immediately.
    await expect(box).toBeChecked();
    await expect(box).toBeEnabled();
  }
}

/** Enters both markers and the drum of one cable. */
async function readCable(page: Page) {
  await page.getByTestId('muffe-checklist-cable-length-btn').tap();
  const dialog = page.getByRole('dialog');
  await chooseOption(dialog.getByTestId('muffe-cable-direction-select'), 'VK 4 Wiesenweg');
  await chooseOption(dialog.getByTestId('muffe-cable-drum-select'), 'DR-96-01');
  await dialog.getByTestId('muffe-cable-marker-a').fill('20,25');
  await dialog.getByTestId('muffe-cable-marker-b').fill('170,5');
  return dialog;
}

async function saveCable(page: Page) {
  await page.getByTestId('muffe-cable-length-save').tap();
  await expect(page.getByTestId('muffe-cable-length-saved')).toBeVisible();
}

async function chooseOption(select: ReturnType<Page['getByTestId']>, text: string) {
  await select.selectOption(await select.locator('option', { hasText: text }).getAttribute('value'));
}

function findClosure({ store }: StartedServer, name: string) {
  const project = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
  const muffe = findDemoRecord(project.muffen, 'designation', name);
  return { project, muffe, path: `/projects/${project.id}/muffen/${muffe.id}` };
}

/** Everything that work at a closure changes, except who did it and when. */
function describeClosure({ project, muffe }: ReturnType<typeof findClosure>) {
  return {
    cassettes: [muffe.installedCassettes, muffe.cassettesVersion],
    checklist: muffe.checklist.map(({ code, completed, version }) => [code, completed, version]),
    directions: muffe.works.map(({ prepared, version }) => [prepared, version]),
    cables: describeCables(project, muffe.id),
  };
}
