import type { Page } from '@playwright/test';
import { createCable, type NewCable } from '../server/changes/createCable.ts';
import { createKvz } from '../server/changes/createKvz.ts';
import { createMuffe } from '../server/changes/createMuffe.ts';
import { createPop } from '../server/changes/createPop.ts';
import { createSchacht } from '../server/changes/createSchacht.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { findActivePlan } from '../server/records/findPlan.ts';
import type { StartedServer } from '../server/startServer.ts';
import { choose, expect, signIn, test } from './road.ts';

test('two closures one behind the other are planned so that the office knows of every dark cabinet', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  test.setTimeout(120_000);
  const { project, pop, first, second } = layNetwork(server);
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const open = (kind: string, id: string) =>
    page.goto(`/projects/${project.id}/splice-planning/${kind}/${id}`);
  const unlit = page.getByRole('status').filter({ hasText: 'So bleiben ohne Licht' }).getByRole('listitem');
  await signIn(page, 'office');

  await open('muffen', first.id);
  await expect(button(/^KVz 1 /)).toContainText('0 von 2 aktiven Bd zugeordnet');
  await expect(button(/→ S2 · M2 /)).toContainText('0 von 8 Gruppen verbunden');
  await button(/^KVz 1 /).click();
  await pairTubes(page, 'HK-Bd 1');
  await reserveRest(page);
  const dark = ['KVz 1 · Erlenweg 3 · Bd 2', 'KVz 2 · Erlenweg 11', 'S2 · M2 · Erlenweg 9'];
  await expect(unlit).toHaveText(dark);
  await button('Plan speichern').click();
  await expect(button('Plan freigeben')).toBeVisible();
  await expect(unlit).toHaveText(dark);

  // The other two ways to approve a plan say the same.
  const planning = `/projects/${project.id}/network-planning`;
  await page.goto(`${planning}/advanced/simple/muffen/${first.id}`);
  await page.getByLabel('Alle enthaltenen Kabel').check();
  await button('Plan prüfen').click();
  await expect(unlit).toHaveText(dark);
  await page.goto(`${planning}/muffen/${first.id}/plan`);
  await button('Plan prüfen').click();
  await expect(unlit).toHaveText(dark);

  // So the office thinks better of it.
  await open('muffen', first.id);
  await button(/^KVz 1 /).click();
  await button(/^Aus der Reserve zuordnen/).click();
  await pairTubes(page, 'HK-Bd 2');
  await expect(unlit).toHaveText(dark.slice(1));
  await button('Vorhandene Kabel').click();
  await button(/→ S2 · M2 /).click();
  await button(/^Aus der Reserve zuordnen/).click();
  await pairTubes(page, 'HK-Bd 3');
  await expect(unlit).toHaveCount(0);
  await button('Plan speichern').click();
  await approve(page);

  // Of the cable between the closures only the first tube has light.
  await open('muffen', second.id);
  await button(/^KVz 2 /).click();
  await expect(page.getByText('Frei · ohne Licht')).toHaveCount(7);
  await pairTubes(page, 'HK-Bd 2');
  const toKvz = page.getByRole('region', { name: /^KVz 2 / });
  await expect(toKvz).toContainText('1 von 1 aktiven Bd zugeordnet · 1 ohne Licht');
  await reserveRest(page);
  await expect(unlit).toHaveText(['KVz 2 · Erlenweg 11 · Bd 1 (Reserve bei S1 · M1)']);
  await button(/^Bd 1: .*verwerfen$/).click();
  await pairTubes(page, 'HK-Bd 1');
  await reserveRest(page);
  await button('Plan speichern').click();
  await expect(button('Plan freigeben')).toBeVisible();
  await expect(unlit).toHaveCount(0);
  await approve(page);
  expect([first, second].map(({ id }) => findActivePlan(project, id)?.assignments.length)).toEqual([3, 1]);

  await open('popEvs', pop.id);
  await choose(page, 'Physisches Kabel', 'M1');
  for (const tube of ['HK-Bd 1', 'HK-Bd 2']) await page.getByRole('checkbox', { name: tube }).check();
  await button('Weiter — EVS auswählen').click();
  await page.getByRole('checkbox', { name: 'EVS 1' }).check();
  await button('Zuordnung prüfen').click();
  await button('Plan speichern').click();
  await expect(unlit).toHaveText(['S1 · M1 · Erlenweg 1 · HK-Bd 3']);
  // It is for the office to decide.
  await approve(page);
});

async function approve(page: Page) {
  await page.getByRole('button', { name: 'Plan freigeben' }).click();
  await expect(page.getByText('Plan freigegeben')).toBeVisible();
}

async function reserveRest(page: Page) {
  await page.getByRole('button', { name: 'Als Reserve markieren' }).click();
  await page.getByRole('button', { name: 'Alle verbleibenden Gruppen auswählen' }).click();
  await page.getByRole('button', { name: 'Auswahl übernehmen' }).click();
}

async function pairTubes(page: Page, tube: string) {
  await page.getByRole('checkbox', { name: tube }).check();
  await page.getByRole('button', { name: 'Ausgewählte zuordnen' }).click();
  await page.getByRole('button', { name: 'Zuordnungen übernehmen' }).click();
}

/** In an empty project: a POP, a closure with a cabinet, and behind it another closure with another cabinet. */
function layNetwork({ store }: StartedServer) {
  const project = findDemoRecord(store.records.projects, 'name', 'Erlengrund');
  const change = store.changeBy(findDemoRecord(store.records.users, 'login', 'office'));
  const nowhere = { latitude: null, longitude: null };
  const addMuffe = (number: number, address: string) => {
    const schacht = createSchacht(project, change, { number: `S${number}`, address, note: null, ...nowhere });
    return createMuffe(project, change, schacht.id, `M${number}`);
  };
  const addKvz = (number: string, address: string) =>
    createKvz(project, change, { number, address, plannedCassettes: 8, ...nowhere });
  const lay = (lineIdentifier: string, a: NewCable['a'], b: NewCable['b']) =>
    createCable(project, change, {
      a,
      b,
      lineIdentifier,
      construction: { rezizCount: 96, fibersPerTube: 12 },
    });

  const pop = createPop(project, change, { designation: 'PoP Erle', address: 'Erlenweg 0', note: null });
  const first = addMuffe(1, 'Erlenweg 1');
  const second = addMuffe(2, 'Erlenweg 9');
  const atFirst = { kind: 'Muffe', id: first.id } as const;
  const atSecond = { kind: 'Muffe', id: second.id } as const;
  lay('A', { kind: 'Pop', id: pop.id }, atFirst);
  lay('B', atFirst, atSecond);
  for (const [place, number, address, activeGroups] of [
    [atFirst, 'KVz 1', 'Erlenweg 3', [1, 2]],
    [atSecond, 'KVz 2', 'Erlenweg 11', [1]],
  ] as const) {
    const cable = lay(number, place, { kind: 'Kvz', id: addKvz(number, address).id });
    cable.kvzPlan = { version: 0, activeGroups: [...activeGroups] };
  }
  return { project, pop, first, second };
}
