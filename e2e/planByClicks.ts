import type { Page } from '@playwright/test';
import { expect } from './fixtures.ts';

/** Splices tubes of the chosen trunk to the next free tubes of the outgoing cable. */
export async function pairTubes(page: Page, ...tubes: readonly string[]) {
  for (const tube of tubes) await page.getByRole('checkbox', { name: tube }).check();
  await page.getByRole('button', { name: 'Ausgewählte zuordnen' }).click();
  await page.getByRole('button', { name: 'Zuordnungen übernehmen' }).click();
}

export async function reserveRest(page: Page) {
  await page.getByRole('button', { name: 'Als Reserve markieren' }).click();
  await page.getByRole('button', { name: 'Alle verbleibenden Gruppen auswählen' }).click();
  await page.getByRole('button', { name: 'Auswahl übernehmen' }).click();
}

export async function approvePlan(page: Page) {
  await page.getByRole('button', { name: 'Plan freigeben' }).click();
  await expect(page.getByText('Plan freigegeben')).toBeVisible();
}
