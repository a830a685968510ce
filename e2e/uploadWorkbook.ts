import type { Page } from '@playwright/test';
import { expect } from './road.ts';

export const workbookType = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

/** Chooses a workbook in the upload step of an import, and waits until it is read. */
export async function uploadWorkbook(page: Page, buffer: Buffer): Promise<void> {
  const file = { name: 'Lindenhof.xlsx', mimeType: workbookType, buffer };
  await page.locator('input[type=file]').setInputFiles(file);
  await page.getByRole('button', { name: 'Hochladen & prüfen' }).click();
  await expect(importStep(page, 'Excel-Fehler')).toHaveAttribute('aria-current', 'step');
}

export function importStep(page: Page, name: string) {
  return page.getByRole('navigation', { name: 'Import steps' }).getByRole('button', { name });
}
