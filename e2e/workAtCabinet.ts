import type { Page } from '@playwright/test';
import { expect } from './fixtures.ts';

/** Checks all open items of the checklist, one after another. */
export async function tickEverything(page: Page, path: string) {
  await page.goto(`${path}/checklist`);
  await page.getByRole('heading', { name: 'Montage-Checkliste' }).waitFor();
  const open = page.locator('.check-row').getByRole('checkbox', { checked: false });
  for (let left = await open.count(); left > 0; left -= 1) {
    await open.first().tap();
    await expect(open).toHaveCount(left - 1);
  }
}

export async function countCassettes(page: Page, path: string, more: number, query = '') {
  await page.goto(`${path}/cassettes${query}`);
  await raiseCassettes(page, more);
}

export async function raiseCassettes(page: Page, more: number) {
  await page.getByRole('button', { name: 'Bearbeiten' }).first().click();
  const dialog = page.getByRole('dialog');
  for (let count = 0; count < more; count += 1) {
    await dialog.getByRole('button', { name: 'Anzahl erhöhen' }).click();
  }
  await dialog.getByRole('button', { name: 'Speichern' }).click();
  await expect(dialog).toBeHidden();
}

interface Reading {
  readonly start: string;
  readonly end: string;
  readonly drum: string;
}

export async function readCable(page: Page, path: string, read: Reading, query = '') {
  await page.goto(`${path}/${query === '' ? 'cables' : `checklist${query}`}`);
  await page.getByRole('button', { name: 'Bearbeiten' }).first().tap();
  const dialog = page.getByRole('dialog');
  const drum = dialog.getByTestId('cable-drum-select');
  const option = await drum.locator('option', { hasText: read.drum }).getAttribute('value');
  await drum.selectOption(option);
  await dialog.getByLabel(/^Anfangsmarkierung/).fill(read.start);
  await dialog.getByLabel(/^Endmarkierung/).fill(read.end);
  await dialog.getByRole('button', { name: 'Speichern' }).tap();
  await expect(dialog).toBeHidden();
  await expect(page.getByText('150,25 m').first()).toBeVisible();
}
