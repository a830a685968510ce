import type { Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findDraft } from '../server/records/findPlan.ts';
import { expect, signIn, test } from './road.ts';

test('two planners choose at the same closure and cabinet, and neither loses what the other leaves free', {
  tag: '@network-planning',
}, async ({ page, browser, baseURL, server }) => {
  const project = findDemoRecord(server.store.records.projects, 'name', 'Birkenpark');
  const muffe = findDemoRecord(project.muffen, 'designation', 'M2');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 103');
  const feeder = findDemoRecord(project.cables, 'cableDesignation', 'C5');
  const trunk = findDemoRecord(project.cables, 'cableDesignation', 'C4');
  const planning = `/projects/${project.id}/splice-planning`;
  const colleague = await (await browser.newContext({ baseURL })).newPage();
  await signIn(page, 'office');
  await signIn(colleague, 'office2');

  await page.goto(`${planning}/kvz/${kvz.id}`);
  await tick(page, 'Bd 1', 'Bd 2');
  await button(page, 'Speichern').click();
  await expect(page.getByText('Plan gespeichert')).toBeVisible();

  // Both at the cabinet: each ticks a Bd of his own.
  await colleague.goto(`${planning}/kvz/${kvz.id}`);
  await tick(page, 'Bd 4');
  await tick(colleague, 'Bd 3');
  await button(colleague, 'Speichern').click();
  await expect(colleague.getByText('Plan gespeichert')).toBeVisible();
  await button(page, 'Speichern').click();
  await goOnWithCurrentData(page);
  await button(page, 'Speichern').click();
  await expect(page.getByText('Plan gespeichert')).toBeVisible();
  expect(feeder.kvzPlan?.activeGroups.toSorted()).toEqual([1, 2, 3, 4]);

  // Both at the closure: one takes an HK-Bd that the other has chosen.
  await page.getByRole('link', { name: 'Muffen' }).click();
  await button(page, 'M2').click();
  await choosePairs(page, [
    [1, 1],
    [2, 2],
    [5, 3],
  ]);
  await colleague.goto(`${planning}/muffen/${muffe.id}`);
  await choosePairs(colleague, [[2, 4]]);
  await button(colleague, 'Plan speichern').click();
  await expect(colleague.getByText('Plan gespeichert')).toBeVisible();

  await button(page, 'Plan speichern').click();
  await goOnWithCurrentData(page);
  const lost = page.getByRole('listitem').filter({ hasText: 'HK-Bd 2 ist inzwischen belegt' });
  await expect(lost).toBeVisible();
  await expect(button(page, 'Plan speichern')).toBeDisabled();
  await lost.getByRole('button').click();
  await button(page, 'Plan speichern').click();
  await expect(page.getByText('Plan gespeichert')).toBeVisible();

  const splices = found(findDraft(project, muffe.id)).assignments.map(({ sourceTubeId, targetTubeId }) => [
    trunk.tubeIds.indexOf(sourceTubeId) + 1,
    feeder.tubeIds.indexOf(targetTubeId ?? '') + 1,
  ]);
  expect(splices).toEqual([
    [2, 4],
    [1, 1],
    [5, 3],
  ]);
});

const button = (page: Page, name: string) => page.getByRole('button', { name });

async function tick(page: Page, ...names: readonly string[]) {
  for (const name of names) await page.getByRole('checkbox', { name }).check();
}

async function goOnWithCurrentData(page: Page) {
  await expect(page.getByRole('alert').filter({ hasText: 'inzwischen geändert' })).toBeVisible();
  await button(page, 'Aktuelle Daten laden – Auswahl behalten').click();
  await expect(page.getByRole('alert').filter({ hasText: 'inzwischen geändert' })).toBeHidden();
}

/** Pairs tubes of the trunk with the cabinet's, given as the numbers of both. */
async function choosePairs(page: Page, pairs: readonly (readonly [trunk: number, cabinet: number])[]) {
  await button(page, 'KVz 103').click();
  await tick(page, ...pairs.map(([trunk]) => `HK-Bd ${trunk}`));
  await button(page, 'Ausgewählte zuordnen').click();
  for (const [trunk, cabinet] of pairs) {
    await page.getByRole('combobox', { name: `HK-Bd ${trunk} ·` }).selectOption(`Bd ${cabinet}`);
  }
  await button(page, 'Zuordnungen übernehmen').click();
}
