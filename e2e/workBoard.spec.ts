import { findDemoRecord } from '../server/findDemoRecord.ts';
import { expect, signIn, test } from './fixtures.ts';

test('the office assigns tasks, a crew takes free ones, and a task that is no longer free reports the conflict', {
  tag: '@objects',
}, async ({ page: office, browser, server }) => {
  const { users, projects } = server.store.records;
  const project = findDemoRecord(projects, 'name', 'Auenviertel');
  const kvz = (number: string) => findDemoRecord(project.kvz, 'number', number);
  const crew1 = findDemoRecord(users, 'login', 'crew1');
  const board = `/projects/${project.id}/work.title`;
  await office.setViewportSize({ width: 1440, height: 900 });
  await signIn(office, 'office');
  await office.goto(board);

  // An employee who has left is still shown by name, and the task can be unassigned.
  const left = office.getByRole('combobox', { name: 'Ausführende Person: KVz 8', exact: true });
  await expect(left.locator('option:checked')).toHaveText('Peter Lang');
  await left.selectOption('Nicht zugewiesen');
  await expect.poll(() => kvz('KVz 8').assigneeId).toBeNull();

  const crewContext = await browser.newContext({ baseURL: server.address, locale: 'de-DE' });
  const crew = await crewContext.newPage();
  await signIn(crew, 'crew1');
  await crew.goto(board);
  const cards = crew.locator('.board-card');
  const assigned = cards.filter({ has: crew.getByText('KVz 1', { exact: true }) });
  await expect(assigned).toBeVisible();
  await crew.getByRole('button', { name: 'Status und Sortierung' }).click();
  await crew.getByRole('combobox', { name: 'Ausführende Person' }).selectOption('Nicht zugewiesen');
  await expect(assigned).toHaveCount(0);
  const third = cards.nth(2);
  const name = await third.locator('.name b').innerText();
  await third.getByRole('button', { name: 'Freie Aufgabe übernehmen' }).click();
  await expect.poll(() => kvz(name).assigneeId).toBe(crew1.id);
  // The task no longer matches the filter but stays in position, so that the next one doesn't slide under the
  // thumb.
  await expect(third).toContainText('Jonas Beck');
  await expect(third.locator('.name b')).toHaveText(name);
  // Its card is still refreshed, here when the office assigns the task to another user.
  const given = office.getByRole('combobox', { name: `Ausführende Person: ${name}`, exact: true });
  await expect(given.locator('option:checked')).toHaveText('Jonas Beck');
  await given.selectOption('Oleg Markow');
  await expect(third).toContainText('Oleg Markow');
  // A task that a colleague gets stays in position, too.
  const first = cards.first();
  const taken = await first.locator('.name b').innerText();
  await office
    .getByRole('combobox', { name: `Ausführende Person: ${taken}`, exact: true })
    .selectOption('Oleg Markow');
  await expect(first).toContainText('Oleg Markow');
  await expect(first.locator('.name b')).toHaveText(taken);

  // The crew's board isn't refreshed for now, so that it still shows the next task as free.
  let showWork: () => void = () => undefined;
  const isShown = new Promise<void>((resolve) => {
    showWork = resolve;
  });
  await crew.route(/\/work\?/, async (route) => {
    await isShown;
    await route.continue();
  });
  const contested = await cards.nth(4).locator('.name b').innerText();
  const choice = office.getByRole('combobox', { name: `Ausführende Person: ${contested}`, exact: true });
  await choice.selectOption('Oleg Markow');
  const crew2 = findDemoRecord(users, 'login', 'crew2');
  await expect.poll(() => kvz(contested).assigneeId).toBe(crew2.id);
  await cards.nth(4).getByRole('button', { name: 'Freie Aufgabe übernehmen' }).click();
  showWork();
  await expect(crew.getByRole('alert')).toContainText('inzwischen geändert');
  expect(kvz(contested).assigneeId).toBe(crew2.id);
  await crewContext.close();
});

test('withdrawing access to a project closes its work board, but no page of another project', {
  tag: '@objects',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const other = findDemoRecord(server.store.records.projects, 'name', 'Feldstraße');
  await signIn(page, 'crew1');
  const [kvz] = [...other.kvz.values()];
  const field = await page.context().newPage();
  await field.goto(`/projects/${other.id}/kvz/${kvz?.id}/checklist`);
  await expect(field.getByRole('checkbox', { name: 'Kabelmontage' })).toBeVisible();
  await page.goto(`/projects/${project.id}/work.title`);
  await expect(page.getByRole('heading', { name: 'Arbeitsübersicht' })).toBeVisible();

  // A refusal by a gateway must not close the board.
  const path = `/projects/${project.id}/work$`;
  server.testControls.injectFault({ path, times: 2, what: { type: 'REFUSE', status: 403 } });
  await expect(page.getByText(/Offline oder veraltet/)).toBeVisible();
  await expect(page.getByText(/Mit Server abgeglichen/)).toBeVisible();

  server.testControls.withdrawAccess(project.id, 'crew1');
  await expect(page.getByRole('main').getByRole('alert')).toHaveText('Der Eintrag ist nicht verfügbar.');
  await expect(page.getByRole('heading', { name: 'Arbeitsübersicht' })).toHaveCount(0);

  await field.getByRole('checkbox', { name: 'Kabelmontage' }).click();
  await expect.poll(() => kvz?.checklist.find(({ code }) => code === 'CABLE')?.completed).toBe(true);
});

test('the device’s list replaces the board without a network, although a task was refused before the last change', {
  tag: '@objects',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.goto(`/projects/${project.id}/work.title`);
  const take = page.getByRole('button', { name: 'Freie Aufgabe übernehmen' });
  server.testControls.injectFault({ path: '/assignee$', what: { type: 'REFUSE', status: 500 } });
  await take.nth(0).click();
  await expect(page.getByRole('alert')).toBeVisible();
  const count = await take.count();
  await take.nth(1).click();
  await expect(take).toHaveCount(count - 1);
  await expect(page.getByText('Wird gespeichert')).toHaveCount(0);
  await page.context().setOffline(true);
  await expect(page.getByText(/^Offline verfügbar/)).toBeVisible();
});
