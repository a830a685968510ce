import { createCable } from '../server/changes/createCable.ts';
import { createMuffe } from '../server/changes/createMuffe.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan } from '../server/records/findPlan.ts';
import type { StartedServer } from '../server/startServer.ts';
import { choose, expect, signIn, test } from './fixtures.ts';
import { layNetwork } from './layNetwork.ts';
import { approvePlan, pairTubes, reserveRest } from './planByClicks.ts';

test('the office splices tubes that it had saved as reserves of a closure', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const { project, muffe, toKvz } = addClosure(server);
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const status = (text: string) => page.getByText(text);
  await signIn(page, 'office');
  await page.goto(`/projects/${project.id}/splice-planning/muffen/${muffe.id}`);

  await button(/^KVz 105/).click();
  await choose(page, 'Hauptkabel', 'P2');
  await pairTubes(page, 'HK-Bd 2');
  await reserveRest(page);
  await button('Plan speichern').click();
  await expect(button('Plan freigeben')).toBeVisible();

  // The cabinet now uses one tube more than the closure's plan knows.
  found(toKvz.kvzPlan).activeGroups.push(2);
  await page.reload();
  await button(/^KVz 105.*1 von 2/).click();
  await button('Aus der Reserve zuordnen (1)').click();
  await choose(page, 'Hauptkabel', 'P2');
  await page.getByRole('checkbox', { name: 'HK-Bd 3' }).check();
  await expect(status('Angekreuzte HK-Bd sind noch nicht zugeordnet')).toBeVisible();
  await button('Ausgewählte zuordnen').click();
  await button('Zuordnungen übernehmen').click();
  await expect(status('Angekreuzte HK-Bd')).toBeHidden();
  // When this request fails, the reserves have already been released. Saving again must continue from there.
  server.testControls.injectFault({ method: 'POST', path: '/save$', what: { type: 'HANG_UP' } });
  await button('Plan speichern').click();
  await expect(page.getByRole('alert')).toBeVisible();
  await button('Plan speichern').click();
  await approvePlan(page);
  expect(findActivePlan(project, muffe.id)).toMatchObject({
    assignments: { length: 2 },
    reserves: { length: 8 + 4 + 4 - 4 },
  });
});

test('deactivating a cabinet’s tube that has a splice needs a confirmation', {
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

test('the advanced editor removes wrongly saved tubes from the drafts of a closure and a POP', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const { project, pop, muffe } = layNetwork(server, [{ name: 'KVz 1', activeGroups: [1] }]);
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const tube = (number: number) => page.getByRole('checkbox', { name: `HK-Bd ${number}` });
  const openEditor = () => page.getByRole('link', { name: 'Erweiterter Editor / Revision' }).click();
  const guided = `/projects/${project.id}/splice-planning`;
  await signIn(page, 'office');

  await page.goto(`${guided}/muffen/${muffe.id}`);
  await button(/^KVz 1 /).click();
  await choose(page, 'Hauptkabel', 'PoP Erle');
  await pairTubes(page, 'HK-Bd 5');
  await reserveRest(page);
  await button('Plan speichern').click();
  await expect(button('Plan freigeben')).toBeVisible();
  await openEditor();
  const splice = page.getByRole('row').filter({ hasText: 'HK-Bd 5' });
  await splice.getByRole('button').last().click();
  await splice.getByRole('button', { name: 'Bearbeiten' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Dieses Paar aus dem Entwurf entfernen').check();
  await dialog.getByLabel('Grund der Korrektur').fill('Falsche Tube');
  await dialog.getByRole('button', { name: 'Änderungen prüfen' }).click();
  await dialog.getByRole('button', { name: 'Änderungen bestätigen' }).click();
  await expect(splice).toHaveCount(0);
  await page.goto(`${guided}/muffen/${muffe.id}`);
  await button(/^KVz 1 .*0 von 1/).click();
  await choose(page, 'Hauptkabel', 'PoP Erle');
  await pairTubes(page, 'HK-Bd 1');
  await reserveRest(page);
  await button('Plan speichern').click();
  await approvePlan(page);

  await page.goto(`${guided}/popEvs/${pop.id}`);
  await choose(page, 'Physisches Kabel', 'M1');
  const place = async (number: number) => {
    await tube(number).check();
    await button('Weiter — EVS auswählen').click();
    await page.getByRole('checkbox', { name: 'EVS 1 ' }).check();
    await button('Zuordnung prüfen').click();
    await button('Plan speichern').click();
  };
  await place(5);
  await expect(button('Plan freigeben')).toBeVisible();
  await openEditor();
  await button(/^Löschen: HK 1/).click();
  await dialog.getByRole('button', { name: 'Bestätigen' }).click();
  await expect(button(/^Löschen: HK 1/)).toHaveCount(0);
  await page.goBack();
  await expect(tube(5)).not.toBeChecked();
  await place(1);
  await approvePlan(page);
});

/**
 * Adds a closure without a plan, with a cable from P2, one to a cabinet that uses one tube, and one to the next
 * closure.
 */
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
