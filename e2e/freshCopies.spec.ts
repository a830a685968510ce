import { findDemoRecord } from '../server/findDemoRecord.ts';
import { TestClient } from '../server/TestClient.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';
import { letPass } from './letPass.ts';

test.use({ serviceWorkers: 'allow', viewport: { width: 390, height: 844 } });

test('opening a list or page refreshes the phone’s copy of what the office has changed there', {
  tag: '@field-work',
}, async ({ page, context, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const cabinet = findDemoRecord(project.kvz, 'number', 'KVz 2');
  const cabinetPath = `/projects/${project.id}/kvz/${cabinet.id}`;
  server.testControls.trashProject(project.id);
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline vorbereitet/)).toBeVisible({ timeout: 30_000 });

  server.testControls.restoreProject(project.id);
  await page.goto('/projects');
  await expect(page.getByRole('link', { name: 'Auenviertel' })).toBeVisible();
  await page.goto(cabinetPath);
  await expect(page.getByText('Lindenallee 2')).toBeVisible();

  const office = await TestClient.signedIn(server.address, 'office');
  const correction = { number: 'KVz 2', address: 'Neuer Weg 7', version: cabinet.version };
  expect(await office.send('PATCH', cabinetPath, correction)).toMatchObject({ status: 200 });
  await page.goto('/projects');
  await page.goto(cabinetPath);
  await expect(page.getByText('Neuer Weg 7')).toBeVisible();
  await context.setOffline(true);
  await page.reload();
  await expect(page.getByText('Neuer Weg 7')).toBeVisible();
});

test('the online page of a cabinet shows what the crew has recorded since its last visit', {
  tag: '@field-work',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const cabinet = findDemoRecord(project.kvz, 'number', 'KVz 1');
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.goto(`/projects/${project.id}/kvz/${cabinet.id}`);
  // Items that were completed before the page was opened are in a folded list.
  const openItem = page.getByRole('checkbox', { name: 'Kabelmontage', checked: false });
  const toChecklist = page.getByRole('link', { name: /Checkliste/ });
  const toOnlinePage = page.getByRole('link', { name: 'Weitere Details (online)' });
  await toOnlinePage.click();
  await expect(toOnlinePage).toHaveCount(0);
  await toChecklist.click();
  await expect(openItem).toBeVisible();
  await page.goBack();
  await page.getByRole('link', { name: 'Zurück zur Feldarbeit' }).click();
  await expect(toOnlinePage).toBeVisible();
  await toChecklist.click();
  const countDone = () => cabinet.checklist.filter(({ completed }) => completed).length;
  const before = countDone();
  await openItem.click();
  await expect.poll(countDone).toBe(before + 1);
  await page.goBack();
  await toOnlinePage.click();
  await expect(toOnlinePage).toHaveCount(0);
  await toChecklist.click();
  await expect(page.getByRole('checkbox', { name: 'Endkappenmontage' })).toBeVisible();
  await expect(openItem).toHaveCount(0);
});

test('what the office deletes or withdraws disappears from an open page and from the phone', {
  tag: '@field-work',
}, async ({ page, context, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const cabinet = findDemoRecord(project.kvz, 'number', 'KVz 2');
  const cabinetPath = `/projects/${project.id}/kvz/${cabinet.id}`;
  const office = await TestClient.signedIn(server.address, 'office');
  const { body: comment } = await office.send('POST', `${cabinetPath}/comments`, { text: 'Kabel 7 kappen' });
  await page.clock.install();
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.goto(`${cabinetPath}/comments`);
  const instruction = page.getByText('Kabel 7 kappen');
  await expect(instruction).toBeVisible();
  await office.send('DELETE', `${cabinetPath}/comments/${comment.id}`, { version: comment.version });
  await letPass(page, 31_000);
  await expect(instruction).toHaveCount(0);

  server.testControls.withdrawAccess(project.id, 'crew1');
  await letPass(page, 31_000);
  await expect(page.getByRole('main').getByRole('alert')).toContainText('keine Berechtigung');
  await context.setOffline(true);
  await page.reload();
  await expect(page.getByText('ohne Internet noch nicht verfügbar')).toBeVisible();
});

test('a comment can be saved on the same page after the office has deleted and restored the project', {
  tag: '@field-work',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const cabinet = findDemoRecord(project.kvz, 'number', 'KVz 2');
  const alert = page.getByRole('main').getByRole('alert');
  await page.clock.install();
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.goto(`/projects/${project.id}/kvz/${cabinet.id}/comments`);
  await page.getByRole('textbox').fill('Deckel klemmt');
  server.testControls.trashProject(project.id);
  await letPass(page, 31_000);
  await expect(alert).toContainText('Papierkorb');
  server.testControls.restoreProject(project.id);
  await letPass(page, 16_000);
  await expect(alert).toHaveCount(0);
  await page.getByRole('button', { name: 'Auf dem Gerät speichern' }).click();
  const listTexts = () => [...project.comments.values()].map(({ text }) => text);
  await expect.poll(listTexts).toContain('Deckel klemmt');
});

test('what a crew has begun on the page of a cable isn’t stored at the cabinet to which the office moves the cable', {
  tag: '@field-work @photos',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const cable = findDemoRecord(project.cables, 'cableDesignation', 'VK 3 Lindenallee');
  const cabinet = (number: string) => findDemoRecord(project.kvz, 'number', number);
  const end = cable.ends[1];
  await page.clock.install();
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.goto(`/projects/${project.id}/cables/${cable.id}`);
  await page.getByRole('button', { name: 'Fotos anzeigen / hinzufügen' }).click();
  await page.getByRole('button', { name: 'Foto hinzufügen' }).click();
  const opening = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Foto aufnehmen' }).click();
  const camera = await opening;

  const moveTo = async (number: string) => {
    end.point = { kind: 'Kvz', id: cabinet(number).id };
    end.version += 1;
    // The new name shows that the page has received the change.
    cable.cableDesignation = `VK 3 ${number}`;
    await letPass(page, 31_000);
    await expect(page.locator('.cable-meter .name')).toContainText(`VK 3 ${number}`);
  };
  await moveTo('KVz 2');
  await camera.setFiles('server/demo/photos/cabinet.jpg');
  await page.getByRole('button', { name: 'Foto sicher speichern' }).click();
  await expect.poll(() => [...project.photos.values()].at(-1)?.objectId).toBe(cabinet('KVz 3').id);

  await page.getByRole('button', { name: 'Bearbeiten' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel(/^Endmarkierung/).fill('623,5');
  await moveTo('KVz 1');
  await dialog.getByRole('button', { name: 'Speichern' }).click();
  await expect(dialog.getByRole('alert')).toContainText('inzwischen geändert');
  await expect(dialog.getByLabel(/^Endmarkierung/)).toHaveValue('623,5');
  expect(end.marker).toBe(620);
});

test('what the office takes away from a list doesn’t come back on the phone without a network', {
  tag: '@offline',
}, async ({ page, context, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const cabinet = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const lastCabinet = findDemoRecord(project.kvz, 'number', 'KVz 62');
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline vorbereitet/)).toBeVisible({ timeout: 30_000 });

  const office = await TestClient.signedIn(server.address, 'office');
  const base = `/projects/${project.id}`;
  const { objects } = (await office.get(`${base}/work?search=KVz 1`)).body;
  const { assignmentVersion } = objects.find(({ id }: { id: string }) => id === cabinet.id);
  const assignment = { version: assignmentVersion, assigneeId: null };
  const assigned = await office.send('PATCH', `${base}/work/Kvz/${cabinet.id}/assignee`, assignment);
  const { items } = (await office.get(`${base}/planning/tasks`)).body;
  const { planId } = items.find(({ muffeId }: { muffeId: string | null }) => muffeId !== null);
  const { version } = (await office.get(`${base}/splice-plans/${planId}`)).body;
  const withdrawal = { version, confirmed: true };
  const withdrawn = await office.send('POST', `${base}/splice-plans/${planId}/withdraw`, withdrawal);
  expect([assigned.status, withdrawn.status]).toEqual([200, 200]);
  const { total } = (await office.get(`${base}/planning/tasks`)).body;
  project.kvz.delete(lastCabinet.id);

  const main = page.getByRole('main');
  const tasks = main.getByText(/^(KVz 1|S1 · M4)$/);
  const splices = main.getByRole('link', { name: /HK-Bd/ });
  const cabinets = main.getByText(`Einträge: ${project.kvz.size + 1}`);
  for (const [path, shown] of [
    ['/tasks', () => expect(tasks).toHaveText('S1 · M4')],
    [`${base}/splices`, () => expect(splices).toHaveCount(total)],
    [`${base}/kvz`, () => expect(cabinets).toBeVisible()],
  ] as const) {
    const refreshed = page.waitForResponse(/\/offline\/package/);
    await page.goto(path, { waitUntil: 'networkidle' });
    await shown();
    await (await refreshed).finished();
    await context.setOffline(true);
    await expect(page.getByText(/^Offline verfügbar/)).toBeVisible();
    await shown();
    await context.setOffline(false);
  }
});

test('every screen that would show an expired copy of a project says so instead', {
  tag: '@field-work',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const cabinet = findDemoRecord(project.kvz, 'number', 'KVz 2');
  const hour = 3_600_000;
  server.testControls.limitPackages(hour);
  await signIn(page, 'crew1');
  await goOffline(page);
  await page.clock.setSystemTime(Date.now() + 2 * hour);
  for (const path of [
    `/projects/${project.id}`,
    `/projects/${project.id}/kvz/${cabinet.id}`,
    `/projects/${project.id}/map`,
    `/offline?project=${project.id}`,
    `/offline?project=${project.id}&object=${cabinet.id}`,
  ]) {
    await page.goto(path);
    await expect(page.getByText(/Kopie dieses Projekts .* seit \d.* abgelaufen/), path).toBeVisible();
  }
  await page.goto('/projects');
  await expect(page.getByText(/Kopien auf dem Gerät abgelaufen: .*Auenviertel/)).toBeVisible();
});

test('an open map closes when access to its project is withdrawn', { tag: '@objects' }, async ({
  page,
  server,
}) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  await page.clock.install();
  await signIn(page, 'crew1');
  await page.goto(`/projects/${project.id}/map`);
  const cabinet = page.getByRole('heading', { name: 'KVz 1', exact: true });
  await expect(cabinet).toBeVisible();
  server.testControls.withdrawAccess(project.id, 'crew1');
  await letPass(page, 31_000);
  await expect(page.getByRole('main').getByRole('alert')).toContainText('keine Berechtigung');
  await expect(cabinet).toHaveCount(0);
});

test('the work board soon shows what a finished cabinet lacks, and a project’s progress stays the same offline', {
  tag: '@field-work',
}, async ({ page, context, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const cable = [...project.cables.values()].find(({ ends }) =>
    ends.some(({ point }) => point.kind === 'Kvz'),
  );
  const end = cable?.ends.find(({ point }) => point.kind === 'Kvz');
  const cabinet = project.kvz.get(end?.point.id ?? '');
  if (!cable || !end || !cabinet) throw new Error('The demo company has no cable to a cabinet');
  const finish = ({ checklist }: typeof cabinet) => {
    for (const item of checklist) item.completed = true;
  };
  finish(cabinet);
  cabinet.installedCassettes = cabinet.plannedCassettes;
  for (const [at, each] of cable.ends.entries()) {
    Object.assign(each, { marker: 100 + at, markerIssue: null, physicalLabelInstalled: true });
  }
  await signIn(page, 'office');
  await expect(page.getByText(/^Offline vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.goto(`/projects/${project.id}/work.title`);
  const card = page.getByRole('listitem').filter({ has: page.getByText(cabinet.number, { exact: true }) });
  await expect(card.getByText('Abgeschlossen', { exact: true })).toBeVisible();
  const office = await TestClient.signedIn(server.address, 'office');
  const change = { physicalLabelInstalled: false, version: end.version };
  await office.send('PATCH', `/projects/${project.id}/cables/${cable.id}/ends/${end.side}`, change);
  await expect(card.getByText('Offene Punkte')).toBeVisible({ timeout: 10_000 });

  for (const kvz of project.kvz.values()) finish(kvz);
  const renewal = page.waitForResponse(/offline\/package\?ids=/);
  await page.goto(`/projects/${project.id}`);
  const progress = page
    .getByRole('main')
    .getByText(/^\d+\s%$/)
    .first();
  const figure = await progress.innerText();
  await renewal;
  await context.setOffline(true);
  await expect(page.getByText(/^Offline verfügbar.* · Stand: /)).toBeVisible();
  await expect(progress).toHaveText(figure);
});

test('a finished download only opens its object if the user is still waiting for it', {
  tag: '@field-work',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  await signIn(page, 'crew1');
  await expect(page.getByText(/^Offline vorbereitet/)).toBeVisible({ timeout: 30_000 });
  await page.goto(`/offline?project=${project.id}`);
  await page.getByText(/^Aufgaben auswählen/).click();

  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route('**/offline/package*', async (route) => {
    await answered;
    await route.continue();
  });
  await button(/^Aufgabe herunterladen/)
    .first()
    .click();
  await page.getByRole('tab', { name: 'Synchronisierungskonflikte' }).click();
  await button('Änderungen verwerfen').click();
  answer();
  await expect(page.getByText('Arbeitspaket vollständig lokal gespeichert')).toBeVisible();
  expect(page.url()).toContain('screen=conflicts');

  await page.getByRole('tab', { name: 'Geladene Projekte' }).click();
  await page.getByText(/^Aufgaben auswählen/).click();
  await button(/^Aufgabe herunterladen/)
    .first()
    .click();
  await expect(page).toHaveURL(/object=/);
});
