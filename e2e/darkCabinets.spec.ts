import type { Page } from '@playwright/test';
import { found } from '../server/Refusal.ts';
import { draftsOf } from '../server/records/findPlan.ts';
import { layRow } from './layRow.ts';
import { approvePlan, pairTubes, reserveRest } from './planByClicks.ts';
import { confirmDistribution, fillRanges, openDraft, replaceCable } from './replaceCable.ts';
import { choose, expect, signIn, test } from './road.ts';
import { type DarkTube, listDarkAt, listDarkTubes } from './walkLight.ts';

test('every dark cabinet is named before a plan is approved, however far the reserve is, and no other', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  test.setTimeout(240_000);
  const { project, pop, closures, kvz } = layRow(
    server,
    [0, 1, 2, 2],
    [
      { name: 'KVz 1', at: 1, activeGroups: [1, 2] },
      { name: 'KVz 2', at: 2, activeGroups: [1, 2] },
      { name: 'KVz 3', at: 3, activeGroups: [1, 2] },
      { name: 'KVz 4', at: 4, activeGroups: [1] },
    ],
  );
  const places = new Map([
    [pop.id, 'PoP Erle'],
    ...closures.map(({ id }, index) => [id, `S${index + 1} · M${index + 1}`] as const),
  ]);
  const nameDark = (tubes: readonly DarkTube[]) =>
    [...new Set(tubes.map(({ cabinet, keptAt }) => `${cabinet} < ${places.get(keptAt ?? '')}`))].sort();
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  await signIn(page, 'office');

  await page.goto(`/projects/${project.id}/splice-planning/popEvs/${pop.id}`);
  await choose(page, 'Physisches Kabel', 'M1');
  for (const number of [1, 3, 5, 6]) await page.getByRole('checkbox', { name: `HK-Bd ${number}` }).check();
  await button('Weiter — EVS auswählen').click();
  await page.getByRole('checkbox', { name: 'EVS 1' }).check();
  await button('Zuordnung prüfen').click();
  await button('Plan speichern').click();
  await approvePlan(page);

  // To where each closure passes on which tubes of its trunk.
  for (const [number, feeders] of [
    [1, { 'KVz 1 ': [1, 2], '→ S2 ': [3, 4, 5, 6] }],
    [2, { 'KVz 2 ': [1, 2], '→ S3 ': [3, 5], '→ S4 ': [4] }],
    [3, { 'KVz 3 ': [1, 2] }],
    [4, { 'KVz 4 ': [2] }],
  ] as const) {
    const { id } = found(closures[number - 1]);
    await page.goto(`/projects/${project.id}/splice-planning/muffen/${id}`);
    for (const [feeder, tubes] of Object.entries<readonly number[]>(feeders)) {
      await button(new RegExp(feeder)).click();
      await choose(page, 'Hauptkabel', number === 1 ? 'PoP Erle' : number === 2 ? 'S1' : 'S2');
      await pairTubes(page, ...tubes.map((tube) => `HK-Bd ${tube}`));
      await button('Vorhandene Kabel').click();
    }
    await reserveRest(page);
    const chosen = await readUnlit(page);
    await button('Plan speichern').click();
    await expect(button('Plan freigeben')).toBeVisible();
    const expected = nameDark(listDarkAt(project, id));
    expect([chosen, await readUnlit(page)], `M${number}`).toEqual([expected, expected]);
    await approvePlan(page);
  }
  expect(nameDark(listDarkTubes(project))).toEqual([
    'KVz 1 < PoP Erle',
    'KVz 2 < PoP Erle',
    'KVz 3 < S1 · M1',
    'KVz 4 < S2 · M2',
  ]);

  for (const { id, number } of kvz) {
    await page.goto(`/projects/${project.id}/kvz/${id}/trace`);
    const dark = listDarkTubes(project).filter(({ cabinet }) => cabinet === number);
    await expect(page.getByRole('group').filter({ hasText: `${number} →` })).not.toHaveCount(0);
    await expect(page.getByText(/ohne Licht/)).toHaveCount(dark.length);
  }

  // The new cable between two closures gets less light than the old one.
  const former = found([...project.cables.values()].find(({ lineIdentifier }) => lineIdentifier === 'HK 3'));
  former.cableDesignation = 'HK 3';
  await replaceCable(page, project, 'HK 3', 'HK 3 neu');
  for (const [owner, source, target] of [
    ['M2', ['S1', '3, 5'], ['HK 3 neu', '2-3']],
    ['M3', ['HK 3 neu', '1-2'], ['KVz 3', '1-2']],
  ] as const) {
    await openDraft(page, owner);
    await fillRanges(page, source, target);
    await page.getByRole('button', { name: 'Bestätigte Zuordnung als Entwurf speichern' }).click();
    await confirmDistribution(page);
  }
  // The draft of one closure knows that of the other.
  await button('Plan prüfen').click();
  expect(await readUnlit(page)).toEqual(['KVz 3 < S2 · M2']);
  await page.getByRole('link', { name: /gemeinsamen technischen Änderung/ }).click();
  await button('Änderungen prüfen').click();
  const [change] = project.technicalChanges.values();
  const drafts = draftsOf(project, found(change));
  const changed = listDarkTubes(project, drafts).filter(({ through }) =>
    drafts.some(({ ownerId }) => through.includes(ownerId)),
  );
  expect(nameDark(changed)).toContain('KVz 3 < S2 · M2');
  expect(await readUnlit(page)).toEqual(nameDark(changed));
});

/** The cabinets among what is named, each with what keeps its light. */
async function readUnlit(page: Page): Promise<readonly string[]> {
  const unlit = page.getByRole('status').filter({ hasText: 'So bleiben ohne Licht' }).getByRole('listitem');
  await expect(unlit).not.toHaveCount(0);
  const texts = await unlit.allTextContents();
  return texts
    .filter((text) => text.startsWith('KVz'))
    .map((text) => text.replace(/^(KVz \d).* \(Reserve bei (.*)\)$/, '$1 < $2'))
    .sort();
}
