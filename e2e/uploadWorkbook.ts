import type { Page } from '@playwright/test';
import { expect } from './fixtures.ts';

export const workbookType = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

/** Selects a workbook in the upload step of an import, and waits until it has been read. */
export async function uploadWorkbook(page: Page, buffer: Buffer): Promise<void> {
  const file = { name: 'Lindenhof.xlsx', mimeType: workbookType, buffer };
  await page.locator('input[type=file]').setInputFiles(file);
  await page.getByRole('button', { name: 'Hochladen & prüfen' }).click();
  await expect(importStep(page, 'Excel-Fehler')).toHaveAttribute('aria-current', 'step');
}

/** Creates the project of an import that only has warnings left. */
export async function createProject(page: Page): Promise<void> {
  await importStep(page, 'Prüfung & Diff').click();
  await page.getByRole('checkbox', { name: /Warnungen geprüft/ }).check();
  for (const name of ['Weiter', 'Import freigeben', 'Projekt erstellen']) {
    await page.getByRole('button', { name }).click();
  }
  await expect(page.getByRole('heading', { name: 'Projekt erfolgreich erstellt' })).toBeVisible();
}

export function importStep(page: Page, name: string) {
  return page.getByRole('navigation', { name: 'Schritte des Imports' }).getByRole('button', { name });
}
