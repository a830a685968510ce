import type { Page } from '@playwright/test';
import { createCable } from '../server/changes/createCable.ts';
import { createMuffe } from '../server/changes/createMuffe.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan } from '../server/records/findPlan.ts';
import type { StartedServer } from '../server/startServer.ts';
import { choose, expect, signIn, test } from './road.ts';

test('the office changes what it has saved for a closure where it stands: a wrong trunk, and a reserve that is needed after all', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const { project, muffe, toKvz } = addClosure(server);
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const status = (text: string) => page.getByText(text);
  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/splice-planning/muffen/${muffe.id}`);

  // The cable to the next closure is taken for a trunk, and stands in the way when that comes.
  await button(/^KVz 105/).click();
  await pairTubes(page, 'M4', ['HK-Bd 1']);
  await button('Plan speichern').click();
  await expect(status('Plan gespeichert')).toBeVisible();
  await button('Vorhandene Kabel').click();
  await button(/M4/).click();
  await expect(status('Dieses Kabel ist hier Hauptkabel')).toBeVisible();
  await button('HK-Bd 1: Aus dem Entwurf entfernen').first().click();
  await expect(page.getByRole('dialog')).toContainText('KVz 105');
  await page.getByRole('dialog').getByRole('button', { name: 'Bestätigen' }).click();
  await pairTubes(page, 'P2', ['HK-Bd 1']);
  await button('Vorhandene Kabel').click();
  await button(/^KVz 105/).click();
  await pairTubes(page, 'P2', ['HK-Bd 2']);
  await button('Als Reserve markieren').click();
  await button('Alle verbleibenden Gruppen auswählen').click();
  await button('Auswahl übernehmen').click();
  await button('Plan speichern').click();
  await expect(button('Plan freigeben')).toBeVisible();

  // The cabinet uses one more tube than the closure knew of.
  found(toKvz.kvzPlan).activeGroups.push(2);
  await page.reload();
  await expect(page.getByText('So bleiben ohne Licht')).toBeVisible();
  await button(/^KVz 105.*1 von 2/).click();
  await button('Aus der Reserve zuordnen (1)').click();
  await page.getByRole('checkbox', { name: 'HK-Bd 3' }).check();
  await expect(status('Angekreuzte HK-Bd sind noch nicht zugeordnet')).toBeVisible();
  await button('Ausgewählte zuordnen').click();
  await button('Zuordnungen übernehmen').click();
  await expect(status('Angekreuzte HK-Bd')).toBeHidden();
  // The reserves have ended by then: the same choices go on from there.
  server.switches.disturb({ method: 'POST', path: '/save$', what: { type: 'HANG_UP' } });
  await button('Plan speichern').click();
  await expect(page.getByRole('alert')).toBeVisible();
  await button('Plan speichern').click();
  await expect(page.getByText('So bleiben ohne Licht')).toBeHidden();
  await button('Plan freigeben').click();
  await expect(status('Plan freigegeben')).toBeVisible();
  expect(findActivePlan(project, muffe.id)).toMatchObject({
    assignments: { length: 3 },
    reserves: { length: 8 + 4 + 4 - 6 },
  });
});

test('a cabinet gives up no tube that has a splice without a question', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const cabinet = findDemoRecord(project.kvz, 'number', 'KVz 101');
  const active = () => findDemoRecord(project.cables, 'cableDesignation', 'C2').kvzPlan?.activeGroups;
  const tube = page.getByRole('checkbox', { name: 'Bd 1', exact: true });
  const save = page.getByRole('button', { name: 'Speichern' });
  const dialog = page.getByRole('dialog');
  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/splice-planning/kvz/${cabinet.id}`);
  // Nor does it take one without a word that the closure keeps in reserve.
  await page.getByRole('checkbox', { name: 'Bd 7' }).check();
  await expect(page.getByText('So bleiben ohne Licht').locator('..')).toContainText(
    /Bd 7 \(Reserve bei .*M1/,
  );
  await page.getByRole('checkbox', { name: 'Bd 7' }).uncheck();
  await tube.uncheck();
  await save.click();
  await expect(dialog.getByRole('listitem')).toHaveText(/^Bd 1.*M1.*Gespleißt$/);
  await dialog.getByRole('button', { name: 'Abbrechen' }).click();
  expect(active()).toContain(1);
  await save.click();
  await dialog.getByRole('button', { name: 'Bestätigen' }).click();
  await expect(page.getByText('Plan gespeichert')).toBeVisible();
  expect(active()).not.toContain(1);
});

test('the office plans a cable anew that a point of presence has settled already', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const pop = findDemoRecord(project.pops, 'designation', 'P2');
  const button = (name: string) => page.getByRole('button', { name });
  const tube = (number: number) => page.getByRole('checkbox', { name: `Bd ${number}` });
  const place = async (number: number) => {
    await tube(number).check();
    await button('Weiter — EVS auswählen').click();
    await page.getByRole('checkbox', { name: 'EVS 2 ' }).check();
    await button('Zuordnung prüfen').click();
    await button('Plan speichern').click();
    await expect(page.getByText('Plan gespeichert')).toBeVisible();
  };
  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/splice-planning/popEvs/${pop.id}`);
  await page.getByLabel('Physisches Kabel').selectOption({ index: 1 });
  await place(1);
  await expect(tube(2)).toBeDisabled();
  await button('Dieses Kabel neu planen').click();
  const dialog = page.getByRole('dialog');
  await expect(dialog).toContainText('1 zugeordnet · 7 Reserve');
  await dialog.getByRole('button', { name: 'Bestätigen' }).click();
  await expect(tube(1)).not.toBeChecked();
  await expect(page.getByText('Plan gespeichert')).toBeHidden();
  await place(2);
  await expect(tube(2)).toBeChecked();
  await expect(tube(1)).not.toBeChecked();
});

async function pairTubes(page: Page, trunk: string, tubes: readonly string[]) {
  await choose(page, 'Hauptkabel', trunk);
  for (const tube of tubes) await page.getByRole('checkbox', { name: tube }).check();
  await page.getByRole('button', { name: 'Ausgewählte zuordnen' }).click();
  await page.getByRole('button', { name: 'Zuordnungen übernehmen' }).click();
}

/** One that nobody has planned: from P2, on to a cabinet that uses one tube and to the next closure. */
function addClosure({ store }: StartedServer) {
  const project = findDemoRecord(store.records.projects, 'name', 'Birkenpark');
  const change = store.changeBy(findDemoRecord(store.records.users, 'login', 'office'));
  const schacht = findDemoRecord(project.schachts, 'number', 'S-12');
  const [muffe, next] = ['M3', 'M4'].map((name) => createMuffe(project, change, schacht.id, name));
  const here = { kind: 'Muffe', id: found(muffe).id } as const;
  const lay = (a: Parameters<typeof createCable>[2]['a'], b: typeof a, rezizCount: number) =>
    createCable(project, change, {
      a,
      b,
      lineIdentifier: `${a.id}${b.id}`,
      construction: { rezizCount, fibersPerTube: 12 },
    });
  lay({ kind: 'Pop', id: findDemoRecord(project.pops, 'designation', 'P2').id }, here, 96);
  lay(here, { kind: 'Muffe', id: found(next).id }, 48);
  const toKvz = lay(here, { kind: 'Kvz', id: findDemoRecord(project.kvz, 'number', 'KVz 105').id }, 48);
  toKvz.kvzPlan = { version: 0, activeGroups: [1] };
  return { project, muffe: found(muffe), toKvz };
}
