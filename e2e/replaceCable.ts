import type { Locator, Page } from '@playwright/test';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { ProjectRecord } from '../server/records/project.ts';
import { choose, expect } from './fixtures.ts';

// Steps in which the office replaces a cable: it prepares the change, edits its drafts and applies them together.

export async function replaceCable(page: Page, project: ProjectRecord, former: string, next: string) {
  const { id } = findDemoRecord(project.cables, 'cableDesignation', former);
  await page.goto(`/projects/${project.id}/cables/${id}`);
  await button(page, 'Physisches Kabel ersetzen').click();
  await page.getByLabel('Bezeichnung', { exact: true }).last().fill(next);
  await page.getByLabel('Rolle').selectOption('Ankommend');
  await page.getByLabel(/zunächst in Reserve/).check();
  await page.getByLabel('Grund der Korrektur').fill('Vom Bagger beschädigt');
  await button(page, 'Änderungen prüfen').click();
  await button(page, 'Änderung und Revisionen vorbereiten').click();
  await page.getByRole('link', { name: 'Technische Änderung öffnen' }).click();
}

/** Opens a draft, starting from its technical change or from another draft of that change. */
export async function openDraft(page: Page, owner: string) {
  const change = page.getByRole('link', {
    name: 'Dieser Entwurf gehört zu einer gemeinsamen technischen Änderung.',
  });
  const draft = page.getByRole('link', { name: new RegExp(`${owner}.*Entwurf`) });
  await expect(change.or(draft).first()).toBeVisible();
  if (await change.isVisible()) await change.click();
  await draft.click();
  await expect(change).toBeVisible();
}

export async function fillRanges(
  page: Page,
  [source, sourceRange]: readonly [cable: string, range: string],
  [target, targetRange]: readonly [cable: string, range: string],
) {
  const ranges = fold(page, 'Gruppenbereiche zuordnen');
  if ((await ranges.getAttribute('open')) === null) await ranges.locator('summary').click();
  await choose(ranges.getByRole('group', { name: 'Ankommend' }), 'Physisches Kabel', source);
  await choose(ranges.getByRole('group', { name: 'Abgehend' }), 'Physisches Kabel', target);
  await ranges.getByLabel('HK-Bd des Eingangskabels').fill(sourceRange);
  await ranges.getByLabel('Bd des Ausgangskabels').fill(targetRange);
  await button(ranges, 'Zuordnung prüfen').click();
}

export async function confirmDistribution(page: Page) {
  await expect(page.locator('.plan-summary')).toContainText('Plan vollständig');
  const distributed = page.getByLabel('Alle enthaltenen Kabel und ihre Tuben');
  await distributed.check();
  const save = button(page.locator('form', { has: distributed }), 'Speichern');
  await save.click();
  await expect(save).toBeDisabled();
}

export async function applyChange(page: Page) {
  await page
    .getByRole('link', { name: 'Dieser Entwurf gehört zu einer gemeinsamen technischen Änderung.' })
    .click();
  await button(page, 'Änderungen prüfen').click();
  await button(page, 'Alle Revisionen bestätigen und gemeinsam anwenden').click();
  await expect(page.getByText('Angewendet').last()).toBeVisible();
}

export function button(place: Page | Locator, name: string) {
  return place.getByRole('button', { name, exact: true });
}

/** Returns the collapsible section with this heading. */
export function fold(place: Page | Locator, heading: string) {
  return place.locator(`details:has(> summary:text-is("${heading}"))`);
}
