import type { Page } from '@playwright/test';
import { expect } from './road.ts';

/** Chooses a workbook in the upload step of an import, and waits until it is read. */
export async function uploadWorkbook(page: Page, buffer: Buffer): Promise<void> {
  const mimeType = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
  await page.locator('input[type=file]').setInputFiles({ name: 'Lindenhof.xlsx', mimeType, buffer });
  await page.getByRole('button', { name: 'Hochladen & prüfen' }).click();
  await expect(importStep(page, 'Excel-Fehler')).toHaveAttribute('aria-current', 'step');
}

export function importStep(page: Page, name: string) {
  return page.getByRole('navigation', { name: 'Import steps' }).getByRole('button', { name });
}
