import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan } from '../server/records/findPlan.ts';
import type { StartedServer } from '../server/startServer.ts';
import { expect, signIn, test } from './fixtures.ts';
import { letPass } from './letPass.ts';

test.use({ viewport: { width: 1440, height: 900 } });

test('a marker typed at a cabinet is refused if the office has moved the cable, until the user has loaded the current data', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { project, path, kvz, cable } = openDemo(server);
  const other = findDemoRecord(project.kvz, 'number', 'KVz 2');
  const end = found(cable.ends.find(({ point }) => point.id === kvz.id));
  const before = end.marker;
  await signIn(page, 'office');
  await page.goto(`${path}/kvz/${kvz.id}/checklist`);
  await page.getByRole('button', { name: 'Bearbeiten: VK 3 Lindenallee' }).click();
  const dialog = page.getByRole('dialog');
  const marker = dialog.getByLabel(/^Endmarkierung/);
  await marker.fill('77');
  // The end keeps its version: the real server may not count this as a change of the end.
  end.point = { kind: 'Kvz', id: other.id };
  await dialog.getByRole('button', { name: 'Speichern' }).click();
  await expect(dialog.getByRole('alert')).toContainText('inzwischen geändert');
  await dialog.getByRole('button', { name: 'Aktuelle Daten laden' }).click();
  await expect(dialog).toContainText('KVz 2');
  await expect(marker).toHaveValue('77');
  expect(end.marker).toBe(before);
  await dialog.getByRole('button', { name: 'Speichern' }).click();
  await expect(dialog).toBeHidden();
  expect(end.marker).toBe(77);
});

test('what is typed stays on the page if the office lays or replaces the cable, or replaces the splice plan', {
  tag: '@objects',
}, async ({ page, server }) => {
  const { project, path, kvz, muffe, cable } = openDemo(server);
  await page.clock.install();
  await signIn(page, 'office');

  project.cables.delete(cable.id);
  await page.goto(`${path}/kvz/${kvz.id}/checklist`);
  await page.getByRole('button', { name: 'Kabellänge bearbeiten' }).click();
  const length = page.getByRole('textbox', { name: 'Kabellänge' });
  await length.fill('77');
  project.cables.set(cable.id, cable);
  await refetch(page);
  await expect(page.getByRole('button', { name: 'Bearbeiten: VK 3 Lindenallee' })).toBeVisible();
  await expect(length).toHaveValue('77');
  await page.getByRole('button', { name: 'Abbrechen' }).click();
  await expect(page.getByText('Kabellänge (m)')).toBeHidden();

  await page.goto(`${path}/muffen/${muffe.id}/works`);
  await page.getByRole('button', { name: 'Mehr: VK 3 Lindenallee' }).click();
  await page.getByRole('button', { name: 'Leitungskennzeichnung ändern' }).click();
  const line = page.getByRole('textbox', { name: 'Leitungskennzeichnung' });
  await line.fill('L 77');
  const direction = muffe.works.findIndex(({ cableId }) => cableId === cable.id);
  muffe.works.splice(direction, 1);
  project.cables.delete(cable.id);
  await refetch(page);
  await expect(page.getByRole('heading', { name: /^Kabelverbindungen · 6/ })).toBeVisible();
  await page.getByRole('button', { name: 'Speichern' }).click();
  await expect(page.getByRole('alert')).toHaveText('Der Eintrag ist nicht verfügbar.');
  await expect(line).toHaveValue('L 77');
  await page.getByRole('button', { name: 'Abbrechen' }).click();

  project.cables.set(cable.id, cable);
  const { assignments } = found(findActivePlan(project, muffe.id));
  const splice = found(assignments.find(({ progress }) => !progress.completed));
  await page.goto(`${path}/splices/${splice.id}`);
  await page.getByLabel('Arbeitskommentar').fill('Faser 7 kurz');
  assignments.splice(assignments.indexOf(splice), 1);
  await refetch(page);
  await page.getByRole('button', { name: 'Kommentar hinzufügen' }).click();
  await expect(page).toHaveURL(new RegExp(`/muffen/${muffe.id}/comments`));
  await expect(page.getByRole('listitem').filter({ hasText: /HK-Bd \d.*: Faser 7 kurz/ })).toBeVisible();
});

function openDemo({ store }: StartedServer) {
  const project = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
  return {
    project,
    path: `/projects/${project.id}`,
    kvz: findDemoRecord(project.kvz, 'number', 'KVz 3'),
    muffe: findDemoRecord(project.muffen, 'designation', 'M1'),
    cable: findDemoRecord(project.cables, 'cableDesignation', 'VK 3 Lindenallee'),
  };
}

/** Lets the page's data become stale, and returns to its window. */
async function refetch(page: Page) {
  await letPass(page, 31_000);
  await page.evaluate(() => window.dispatchEvent(new Event('visibilitychange')));
  await page.clock.resume();
}
