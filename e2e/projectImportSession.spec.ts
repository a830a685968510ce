import type { Page } from '@playwright/test';
import { demoPassword } from '../server/demo/demoPassword.ts';
import { faultyConcept } from '../server/project-imports/samples/faultyConcept.ts';
import { writeWorkbook } from '../server/project-imports/writeWorkbook.ts';
import { expect, signIn, test } from './fixtures.ts';
import { importStep, uploadWorkbook } from './uploadWorkbook.ts';

test('an import and its unsaved input are restored when the user signs in again after the session has ended', {
  tag: '@project-import',
}, async ({ page, server }) => {
  page.setDefaultTimeout(15_000);
  await page.setViewportSize({ width: 1440, height: 900 });
  const button = (name: string) => page.getByRole('button', { name });
  const textbox = (name: string) => page.getByRole('textbox', { name, exact: true });
  await signIn(page, 'office');
  await page.getByRole('link', { name: 'Excel-Import' }).click();
  await uploadWorkbook(page, await writeWorkbook(faultyConcept, 'de'));
  const address = page.url();

  const editor = page.locator('.import-editor');
  const task = page.getByRole('article').filter({ hasText: 'Ungültige Kabelmerkmale (VK 401)' });
  await task.getByRole('button', { name: 'Kabel prüfen' }).click();
  await editor.getByRole('textbox', { name: /^Anmerkung/ }).fill('Farbe vor Ort gesehen');
  await button('Zeilen der Quelldatei öffnen').click();
  await page.getByRole('combobox', { name: 'Blatt', exact: true }).selectOption('Schacht');
  await page.getByRole('button', { name: 'Fehlende Zeile hinzufügen', exact: true }).click();
  await textbox('A · SchachtId').fill('S-7');
  await textbox('Grund für das Hinzufügen').fill('Fehlt im Blatt');

  server.testControls.endSession('office');
  await button('Speichern und prüfen').click();
  await signInAgain(page, 'office');

  await expect(textbox('A · SchachtId')).toHaveValue('S-7');
  await expect(textbox('Grund für das Hinzufügen')).toHaveValue('Fehlt im Blatt');
  await expect(editor.getByRole('textbox', { name: /^Anmerkung/ })).toHaveValue('Farbe vor Ort gesehen');
  expect(page.url()).toBe(address);

  await button('Speichern und prüfen').click();
  await expect(page.getByText(/^Zeile gespeichert/)).toBeVisible();
  await page.getByRole('button', { name: 'Fehlende Zeile hinzufügen', exact: true }).click();
  await expect(textbox('A · SchachtId')).toHaveValue('');
});

test('after the session has ended, its user returns to the import, while a colleague starts on the home screen', {
  tag: '@project-import',
}, async ({ page, server }) => {
  await signIn(page, 'office');
  await page.getByRole('link', { name: 'Excel-Import' }).click();
  await uploadWorkbook(page, await writeWorkbook(faultyConcept, 'de'));
  const address = page.url();
  server.testControls.endSession('office');
  await page.reload();
  await signInAgain(page, 'office');
  await expect(importStep(page, 'Excel-Fehler')).toHaveAttribute('aria-current', 'step');
  expect(page.url()).toBe(address);

  server.testControls.endSession('office');
  await page.reload();
  const asked: string[] = [];
  page.on('request', (request) => asked.push(request.url()));
  await signInAgain(page, 'office2');
  await page.waitForURL('**/home');
  await expect(page.getByText('Auenviertel').first()).toBeVisible();
  expect(asked.filter((url) => url.includes('/project-imports'))).toEqual([]);
});

async function signInAgain(page: Page, login: string) {
  await page.getByTestId('login-input').fill(login);
  await page.getByTestId('password-input').fill(demoPassword);
  await page.getByTestId('login-submit').click();
}
