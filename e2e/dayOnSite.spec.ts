import type { BrowserContext, Page } from '@playwright/test';
import type { StartedServer } from '../server/startServer.ts';
import { describeCables } from './describeCables.ts';
import { expect, goOffline, signIn, startSite, test } from './fixtures.ts';
import { countCassettes, raiseCassettes, readCable, tickEverything } from './workAtCabinet.ts';

test.use({ serviceWorkers: 'allow' });

test.use({ hasTouch: true });

test('a day’s offline work is delivered completely under the right name, with one conflict to resolve', {
  tag: '@field-work',
}, async ({ page: morning, context, browser, server }) => {
  test.setTimeout(180_000);
  const { projectPath, findKvz } = findProject(server);
  const [first, second] = [findKvz('KVz 1'), findKvz('KVz 3')];

  await signIn(morning, 'crew1');
  await goOffline(morning);
  await morning.close();

  // Checking an item takes five taps from the home screen.
  const page = await context.newPage();
  await page.goto('/home');
  await page.getByRole('link', { name: /^Auenviertel/ }).tap();
  await page.getByRole('link', { name: /KVz-Schränke/ }).tap();
  await page.getByRole('link', { name: /^KVz 1\b/ }).tap();
  await page.getByRole('link', { name: /Checkliste/ }).tap();
  await page.getByRole('checkbox', { name: 'Kabelmontage' }).tap();
  await expect(page.getByRole('checkbox', { name: 'Kabelmontage' })).toBeChecked();

  for (const { id, number } of [first, second]) {
    const path = `${projectPath}/kvz/${id}`;
    await tickEverything(page, path);
    await countCassettes(page, path, 2);
    await readCable(page, path, { start: '20,25', end: '170,5', drum: 'DR-96-01' });
    await comment(page, path, `${number}: Deckel klemmt`);
  }

  // Until the work is delivered, both pages show the server's state and mark the work as pending.
  await page.goto('/tasks');
  const task = page.getByRole('article').filter({ hasText: 'KVz 1' });
  await expect(task).toContainText('Ausstehend');
  await task.getByRole('link').tap();
  await expect(page.locator('main header')).toContainText('Ausstehend');

  const office = await openOffice(browser.newContext({ baseURL: server.address, locale: 'de-DE' }));
  await office.goto(`${projectPath}/kvz/${second.id}/cassettes`);
  await raiseCassettes(office, 1);
  const countedByOffice = second.installedCassettes;

  await page.goto('/offline?screen=queue');
  await expect(page.getByText('Ausstehend', { exact: true }).first()).toBeVisible();
  await expect(page.getByText('KVz 3: Deckel klemmt')).toBeVisible();

  await page.goto('/offline?screen=conflicts');
  await expect(page.getByText('Keine aktiven Synchronisierungskonflikte.')).toBeVisible();
  await context.setOffline(false);
  // The first attempts to deliver may fail without a conflict, and are repeated.
  const conflicts = page.locator('.queue-item');
  await expect(conflicts).toHaveCount(1, { timeout: 60_000 });
  await expect(conflicts).toContainText('KVz 3');
  await expect(conflicts).toContainText(`Zuletzt geladener Serverwert: ${countedByOffice}`);

  await conflicts.getByRole('button', { name: /verwerfen/ }).tap();
  await page.getByRole('button', { name: 'Bestätigen' }).tap();
  await expect(page.getByText('Keine aktiven Synchronisierungskonflikte.')).toBeVisible();
  await countCassettes(page, `${projectPath}/kvz/${second.id}`, 2);
  await expect.poll(() => second.installedCassettes, { timeout: 30_000 }).toBe(countedByOffice + 2);
  await expect(page.getByRole('button', { name: 'Synchronisierung' })).toHaveClass(/synced/);

  for (const { id, number, checklist } of [first, second]) {
    const ticked = checklist.filter(({ code }) => code !== 'CASSETTES');
    expect(ticked.every(({ completed }) => completed)).toBe(true);
    await office.goto(`${projectPath}/kvz/${id}/comments`);
    const said = office.getByRole('listitem').filter({ hasText: `${number}: Deckel klemmt` });
    await expect(said).toContainText('Jonas Beck');
    await office.goto(`${projectPath}/kvz/${id}/cables`);
    await expect(office.getByText('150,25 m').first()).toBeVisible();
  }
});

test('work recorded offline at a cabinet has the same result as work recorded online', {
  tag: '@field-work',
}, async ({ page, browser, server }) => {
  const twin = await startSite();
  const onTwin = await browser.newContext({ baseURL: twin.address, locale: 'de-DE', hasTouch: true });
  const online = await onTwin.newPage();
  const work = async (on: Page, login: string, path: string, query = '') => {
    await signIn(on, login);
    if (query === '') await goOffline(on);
    await on.goto(`${path}/checklist${query}`);
    await on.getByRole('checkbox', { name: /^Kabelmontage/ }).tap();
    await expect(on.getByRole('checkbox', { name: /^Kabelmontage/ })).toBeChecked();
    await countCassettes(on, path, 3, query);
    await readCable(on, path, { start: '20,25', end: '170,5', drum: 'DR-96-01' }, query);
    await on.context().setOffline(false);
  };

  const [here, there] = [findProject(server), findProject(twin)];
  const kvz = here.findKvz('KVz 1');
  await work(page, 'crew1', `${here.projectPath}/kvz/${kvz.id}`);
  await work(online, 'crew3', `${there.projectPath}/kvz/${kvz.id}`, '?onlineDetails=1');
  await expect
    .poll(() => describeKvz(here, 'KVz 1'), { timeout: 30_000 })
    .toEqual(describeKvz(there, 'KVz 1'));
  await onTwin.close();
  await twin.close();
});

/** Everything that work at a cabinet changes, except who did it and when. */
function describeKvz({ project, findKvz }: ReturnType<typeof findProject>, number: string) {
  const kvz = findKvz(number);
  return {
    cassettes: [kvz.installedCassettes, kvz.cassetteVersion],
    checklist: kvz.checklist.map(({ code, completed, version }) => [code, completed, version]),
    cables: describeCables(project, kvz.id),
  };
}

async function comment(page: Page, path: string, text: string) {
  await page.goto(`${path}/comments`);
  const field = page.getByRole('textbox', { name: 'Kommentar hinzufügen' });
  await field.fill(text);
  await page.getByRole('button', { name: 'Auf dem Gerät speichern' }).tap();
  await expect(field).toHaveValue('');
}

async function openOffice(opening: Promise<BrowserContext>): Promise<Page> {
  const page = await (await opening).newPage();
  await signIn(page, 'office');
  return page;
}

function findProject({ store }: StartedServer) {
  const project = [...store.records.projects.values()].find(({ name }) => name === 'Auenviertel');
  if (!project) throw new Error('The demo company has changed');
  const findKvz = (wanted: string) => {
    const kvz = [...project.kvz.values()].find(({ number }) => number === wanted);
    if (!kvz) throw new Error(`No cabinet ${wanted}`);
    return kvz;
  };
  return { project, projectPath: `/projects/${project.id}`, findKvz };
}
