import { found } from '../server/Refusal.ts';
import { findActivePlan } from '../server/records/findPlan.ts';
import { layRow } from './layRow.ts';
import { approvePlan, pairTubes, reserveRest } from './planByClicks.ts';
import { choose, expect, signIn, test } from './road.ts';

test('two closures one behind the other are planned so that the office knows of every dark cabinet', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  test.setTimeout(120_000);
  const { project, pop, closures } = layRow(
    server,
    [0, 1],
    [
      { name: 'KVz 1', at: 1, activeGroups: [1, 2] },
      { name: 'KVz 2', at: 2, activeGroups: [1] },
    ],
  );
  const [first, second] = [found(closures[0]), found(closures[1])];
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
  const dark = ['KVz 1 · Erlenweg 1 · Bd 2', 'KVz 2 · Erlenweg 2', 'S2 · M2 · Muffenweg 2'];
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
  await approvePlan(page);

  // Of the cable between the closures only the first tube has light.
  await open('muffen', second.id);
  await button(/^KVz 2 /).click();
  await expect(page.getByText('Frei · ohne Licht')).toHaveCount(7);
  await pairTubes(page, 'HK-Bd 2');
  const toKvz = page.getByRole('region', { name: /^KVz 2 / });
  await expect(toKvz).toContainText('1 von 1 aktiven Bd zugeordnet · 1 ohne Licht');
  await reserveRest(page);
  await expect(unlit).toHaveText(['KVz 2 · Erlenweg 2 (Reserve bei S1 · M1)']);
  await button(/^Bd 1: .*verwerfen$/).click();
  await pairTubes(page, 'HK-Bd 1');
  await reserveRest(page);
  await button('Plan speichern').click();
  await expect(button('Plan freigeben')).toBeVisible();
  await expect(unlit).toHaveCount(0);
  await approvePlan(page);
  expect([first, second].map(({ id }) => findActivePlan(project, id)?.assignments.length)).toEqual([3, 1]);

  await open('popEvs', pop.id);
  await choose(page, 'Physisches Kabel', 'M1');
  for (const tube of ['HK-Bd 1', 'HK-Bd 2']) await page.getByRole('checkbox', { name: tube }).check();
  await button('Weiter — EVS auswählen').click();
  await page.getByRole('checkbox', { name: 'EVS 1' }).check();
  await button('Zuordnung prüfen').click();
  await button('Plan speichern').click();
  await expect(unlit).toHaveText(['KVz 2 · Erlenweg 2 · Bd 1']);
  // It is for the office to decide.
  await approvePlan(page);
});
