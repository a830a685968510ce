import type { Page } from '@playwright/test';
import { createCable } from '../server/changes/createCable.ts';
import { removeCable } from '../server/changes/removeCable.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { StartedServer } from '../server/startServer.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow', viewport: { width: 390, height: 844 }, hasTouch: true });

test('work on a cable between two cabinets is stored at the chosen one, and outlives the cable’s replacement', {
  tag: '@field-work',
}, async ({ page, context, server }) => {
  test.setTimeout(90_000);
  const { project, kvz, lay, remove, replace } = openOffice(server);
  const old = lay('Ring 1', 'R-1');
  await signIn(page, 'crew1');
  await goOffline(page);

  await page.goto(`/projects/${project.id}/cables`);
  await page.getByRole('link', { name: 'Ring 1' }).tap();
  const comment = page.getByLabel('Kommentar hinzufügen');
  await comment.fill('Deckel klemmt');
  await page.getByRole('button', { name: 'Fotos anzeigen / hinzufügen' }).tap();
  await page.getByRole('button', { name: 'Foto hinzufügen' }).tap();
  await page.getByLabel('Zugehörige Arbeit').selectOption({ label: 'Rohrmontage' });
  await page.locator('input[type=file]:not([capture])').setInputFiles('server/demo/photos/cabinet.jpg');
  // The cabinet chosen here applies to the photo and to the comment.
  await page.getByRole('button', { name: kvz.number }).tap();
  await page.getByRole('button', { name: 'Foto sicher speichern' }).tap();
  await expect(page.getByText('wartet auf Übertragung')).toHaveCount(1);
  await page.getByRole('button', { name: 'Auf dem Gerät speichern' }).tap();
  await expect(comment).toHaveValue('');

  await page.goto(`/projects/${project.id}/kvz/${kvz.id}/cables`);
  await measure(page, 'Ring 1');

  const laid = replace(old, 'Ring 2');
  await context.setOffline(false);
  const arrivedAtKvz = () =>
    [...project.comments.values(), ...project.photos.values()].filter(({ objectId }) => objectId === kvz.id);
  await expect
    .poll(arrivedAtKvz, { timeout: 30_000 })
    .toMatchObject([{ text: 'Deckel klemmt' }, { scope: { type: 'GENERAL' } }]);

  await page.goto('/offline?screen=conflicts');
  const refused = page.locator('.queue-item');
  await expect(refused.getByRole('heading')).toHaveText('Ring 1', { timeout: 30_000 });
  await expect(refused).toContainText(`${kvz.number} · 100`);
  await refused.getByRole('link', { name: 'Neu erfassen: Ring 2' }).tap();
  await expect(page.getByRole('button', { name: kvz.number })).toHaveAttribute('aria-pressed', 'true');
  await measure(page, 'Ring 2');
  await expect.poll(() => laid.ends[1].marker, { timeout: 30_000 }).toBe(100);
  await page.goto('/offline?screen=conflicts');
  await refused.getByRole('button', { name: /verwerfen/ }).tap();
  await page.getByRole('dialog').getByRole('button', { name: 'Bestätigen' }).tap();
  await expect(refused).toHaveCount(0);
  await page.goto(`/projects/${project.id}/kvz/${kvz.id}/cables`);

  // Even if no cable replaces this one, the card shows the cable and the reading.
  await context.setOffline(true);
  await measure(page, 'Ring 2', '110');
  remove(laid);
  await context.setOffline(false);
  await page.goto('/offline?screen=conflicts');
  await expect(refused.getByRole('heading')).toHaveText('Ring 2', { timeout: 30_000 });
  await expect(refused.getByRole('link', { name: /Neu erfassen/ })).toHaveCount(0);
  await expect(refused).toContainText(/110\sm/);
});

/** Enters the marker at end B of the only cable on the page. */
async function measure(page: Page, cable: string, reading = '100'): Promise<void> {
  await expect(page.locator('#field-cables').getByText(cable, { exact: true })).toBeVisible();
  await page.getByRole('button', { name: 'Bearbeiten' }).tap();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Endmarkierung · Ende B').fill(reading);
  await dialog.getByRole('button', { name: 'Speichern' }).tap();
  await expect(dialog).toHaveCount(0);
}

/** Changes cables as the office does. They lead from a cabinet with other cables to one without any. */
function openOffice({ store }: StartedServer) {
  const project = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
  const change = () => store.changeBy(findDemoRecord(store.records.users, 'login', 'office'));
  const near = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 9');
  const lay = (cableDesignation: string, lineIdentifier: string) =>
    createCable(project, change(), {
      a: { kind: 'Kvz', id: near.id },
      b: { kind: 'Kvz', id: kvz.id },
      lineIdentifier,
      construction: { rezizCount: 12, fibersPerTube: 12 },
      fields: { cableDesignation },
    });
  return {
    project,
    kvz,
    lay,
    remove: (cable: ReturnType<typeof lay>) => removeCable(project, cable, change(), cable.version),
    replace(old: ReturnType<typeof lay>, name: string) {
      removeCable(project, old, change(), old.version);
      return lay(name, old.lineIdentifier);
    },
  };
}
