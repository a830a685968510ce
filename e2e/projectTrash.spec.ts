import { findDemoRecord } from '../server/findDemoRecord.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow' });

test('a crew’s undelivered work survives the trash and arrives once its project is restored', {
  tag: '@admin',
}, async ({ page: crew, context, browser, server }) => {
  test.setTimeout(180_000);
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const known = new Set(project.photos.keys());
  const newPhotos = () => [...project.photos.keys()].filter((id) => !known.has(id));
  const isTicked = () => kvz.checklist.find(({ code }) => code === 'CABLE')?.completed;
  const arrivedBefore = project.appliedOperations.size;
  const checklist = `/projects/${project.id}/kvz/${kvz.id}/checklist`;

  await signIn(crew, 'crew1');
  await goOffline(crew);
  await crew.goto('/materials');
  await expect(crew.getByText('DR-96-01').first()).toBeVisible();
  await crew.goto(checklist);
  await crew.getByRole('checkbox', { name: 'Kabelmontage' }).click();
  await expect(crew.getByRole('checkbox', { name: 'Kabelmontage' })).toBeChecked();
  await crew
    .getByRole('listitem')
    .filter({ hasText: 'Kabelmontage' })
    .locator('input[capture]')
    .setInputFiles('server/demo/photos/cabinet.jpg');
  await crew.getByRole('button', { name: 'Foto sicher speichern' }).click();
  await expect(crew.getByText('wartet auf Übertragung')).toHaveCount(1);

  // Unsaved input must not be lost either.
  const unsaved = await context.newPage();
  await unsaved.goto(checklist.replace('checklist', 'comments'));
  const comment = unsaved.getByRole('textbox', { name: 'Kommentar hinzufügen' });
  await comment.fill('Deckel klemmt');

  const office = await (await browser.newContext({ baseURL: server.address, locale: 'de-DE' })).newPage();
  await signIn(office, 'office');
  await office.goto(`/projects/${project.id}/manage`);
  await office.getByRole('button', { name: 'Projekt löschen' }).click();
  await office.keyboard.type(project.name);
  server.testControls.injectFault({ method: 'POST', path: '/trash$', what: { type: 'LOSE_ANSWER' } });
  await office.keyboard.press('Enter');
  const trashed = office.getByRole('region', { name: project.name });
  await expect(trashed).toContainText('Noch 30 Tage');

  await context.setOffline(false);
  await expect(crew.getByText(/^Projekt im Papierkorb/).first()).toBeVisible({ timeout: 60_000 });
  await expect(trashed).toContainText('Jonas Beck', { timeout: 60_000 });
  await expect(trashed).toContainText('2 unbestätigte Aktionen, darunter 1 Fotos');
  await expect(unsaved.getByText(/^Projekt im Papierkorb/).first()).toBeVisible();
  await unsaved.getByRole('button', { name: 'Auf dem Gerät speichern' }).click();
  await expect(unsaved.getByText('Nicht gespeichert: Das Projekt liegt im Papierkorb.')).toBeVisible();
  await expect(comment).toHaveValue('Deckel klemmt');
  expect([isTicked(), newPhotos()]).toEqual([false, []]);

  await trashed.getByRole('button', { name: 'Wiederherstellen' }).click();
  await office.getByRole('dialog').getByRole('button', { name: 'Wiederherstellen' }).click();
  await expect(trashed).toBeHidden();
  // A device notices that a project was restored when it next prepares its projects for offline use.
  await crew.goto('/home');
  await expect.poll(isTicked, { timeout: 60_000 }).toBe(true);
  await expect.poll(newPhotos, { timeout: 60_000 }).toHaveLength(1);
  await expect(crew.getByTitle('Alles vom Server bestätigt')).toBeVisible();
  expect(project.appliedOperations.size).toBe(arrivedBefore + 2);
});
