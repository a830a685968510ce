import { findDemoRecord } from '../server/findDemoRecord.ts';
import { validatePlan } from '../server/plans/validatePlan.ts';
import { found } from '../server/Refusal.ts';
import { findActivePlan, findDraft } from '../server/records/findPlan.ts';
import { choose, expect, signIn, test } from './fixtures.ts';
import {
  applyChange,
  button,
  confirmDistribution,
  fillRanges,
  fold,
  openDraft,
  replaceCable,
} from './replaceCable.ts';

test('the office replaces two adjacent cables, and all plans and directions then refer to the new ones', {
  tag: '@objects',
}, async ({ page, server }) => {
  test.setTimeout(120_000);
  const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  const pop = findDemoRecord(project.pops, 'designation', 'PoP Aue');
  const [m5, m6] = ['M5', 'M6'].map((name) => findDemoRecord(project.muffen, 'designation', name));
  project.plans.delete(found(findDraft(project, pop.id)).id);
  await signIn(page, 'office');

  const company = found(server.store.records.companies.get(project.companyId));
  const former = findDemoRecord(project.cables, 'cableDesignation', 'HK 5 Mühlenweg');
  former.cableDrumId = findDemoRecord(company.drums, 'drumNumber', 'DR-96-01').id;

  // First a cable between two closures.
  await replaceCable(page, project, 'HK 5 Mühlenweg', 'HK 5 neu');
  await openDraft(page, 'M5');
  await page.getByRole('combobox', { name: 'Revision' }).selectOption('1 · Freigegeben · Aktiver Plan');
  await button(page, 'Aktiven Plan zurückziehen').click();
  await button(page, 'Bestätigen').click();
  await expect(page.getByRole('alert')).toContainText('Änderung in Vorbereitung braucht diesen Plan');
  await page.getByRole('combobox', { name: 'Revision' }).selectOption('2 · Entwurf');
  const byHand = fold(page, 'Tuben zuordnen');
  const [from, to] = ['Ankommend', 'Abgehend'].map((name) => byHand.getByRole('group', { name }));
  await choose(found(from), 'Physisches Kabel', 'HK 4 Mühlenweg');
  await choose(found(from), 'Tube', '1 · 12F');
  await choose(found(to), 'Physisches Kabel', 'HK 5 neu');
  await choose(found(to), 'Tube', '1 · 12F');
  await button(byHand, 'Tuben zuordnen').click();
  await expect(page.getByText('1 zugeordnet · 5 Reserve · 0 offen')).toBeVisible();
  // The check reports the same error that saving would cause.
  await fillRanges(page, ['HK 4 Mühlenweg', '2-3'], ['HK 5 neu', '1-2']);
  await expect(page.getByRole('alert')).toContainText('Eine Tube ist bereits zugeordnet oder reserviert.');
  await fillRanges(page, ['HK 4 Mühlenweg', '2-3'], ['HK 5 neu', '2-3']);
  await button(page, 'Bestätigte Zuordnung als Entwurf speichern').click();
  await confirmDistribution(page);

  await openDraft(page, 'M6');
  await fillRanges(page, ['HK 5 neu', '1-4'], ['VK 6 Mühlenweg', '1-4']);
  await button(page, 'Bestätigte Zuordnung als Entwurf speichern').click();
  await confirmDistribution(page);
  await applyChange(page);

  // Records about the old cable keep its name.
  await expect(page.locator('.change-detail').getByText('HK 5 Mühlenweg')).toBeVisible();
  await page.goto('/materials');
  const drum = page.locator('.stock-drum').filter({ hasText: 'DR-96-01' });
  await drum.getByText('Abschnitte von dieser Trommel').click();
  await expect(drum.getByRole('link', { name: 'HK 5 Mühlenweg' })).toBeVisible();

  // Then a cable between a POP and a closure. The new one gets the same name.
  await replaceCable(page, project, 'HK 4 Mühlenweg', 'HK 4 Mühlenweg');
  await openDraft(page, 'PoP Aue');
  const positions = fold(page, 'HK-Bd auf EVS verteilen');
  await positions.locator('summary').click();
  await choose(positions, 'Physisches Kabel', 'HK 4 Mühlenweg');
  await expect(page.getByText(/Kabel [0-9a-f]{4}\b/)).toHaveCount(0);
  await positions.getByLabel('HK-Bd des Eingangskabels').fill('1-3');
  await positions.getByLabel('EVS-Nummer im Projekt').fill('3');
  await button(positions, 'Zuordnung prüfen').click();
  await positions.getByLabel('Prüfkommentar / Begründung').fill('Vor Ort nachgesehen');
  await positions.getByLabel('Tatsächliche EVS-Belegung geprüft und bestätigt').check();
  await button(positions, 'Tatsächliche EVS-Belegung geprüft und bestätigt').click();
  await expect(positions.getByLabel('Prüfkommentar / Begründung')).toHaveCount(0);
  await button(positions, 'Zuordnung prüfen').click();
  // The new cable gets the position at which the old one was spliced.
  await expect(positions).toContainText('HK-Bd 1 → EVS 3 · Kassette 1 · A');
  await button(positions, 'Bestätigte Zuordnung als Entwurf speichern').click();
  await confirmDistribution(page);

  await openDraft(page, 'M5');
  await fillRanges(page, ['HK 4 Mühlenweg', '1-3'], ['HK 5 neu', '1-3']);
  await button(page, 'Bestätigte Zuordnung als Entwurf speichern').click();
  await confirmDistribution(page);
  await applyChange(page);

  for (const owner of [pop, found(m5), found(m6)]) {
    const plan = found(findActivePlan(project, owner.id));
    const { errors } = validatePlan(project, { ...plan, replacesPlanId: plan.id });
    expect(errors, owner.designation).toEqual([]);
  }
  const isOutside = ({ cableId }: { readonly cableId: string }) => !project.cables.has(cableId);
  expect([...project.muffen.values()].flatMap(({ works }) => works).filter(isOutside)).toEqual([]);
});
