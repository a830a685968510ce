import { expect, signIn, test } from './fixtures.ts';
import { fillAddress } from './screens.ts';

test.use({ viewport: { width: 1440, height: 900 } });

test('unsaved input for an import entry survives a click on another entry, and can be confirmed after a comparison', {
  tag: '@documents',
}, async ({ page, server }) => {
  const address = '/projects/Birkenpark/documents/C?tab=draft';
  const rowOf = (name: string) => page.getByRole('listitem').filter({ hasText: name }).first();
  const open = (name: string) => rowOf(name).getByRole('button', { name: 'Vorschlag prüfen' }).click();
  const number = page.getByLabel('Nummer', { exact: true });

  await signIn(page, 'office');
  await page.goto(fillAddress({ address }, server.store.records));
  // A confirmed entry no longer matches this filter, but stays in position.
  await page.getByRole('combobox', { name: 'Status' }).selectOption('NEW');
  await open('KVz 306');
  await expect(page.getByRole('heading', { name: 'KVz 306' })).toBeFocused();
  await page.getByLabel('Adresse').fill('Ahornweg 11a');
  await open('KVz 302');
  await page.getByRole('button', { name: 'Weiter bearbeiten' }).click();
  await expect(page.getByLabel('Adresse')).toHaveValue('Ahornweg 11a');

  await page.getByRole('button', { name: 'Speichern' }).click();
  await page.getByRole('button', { name: 'Mit Projekt vergleichen' }).click();
  await expect(page.getByText('Keine passenden Objekte gefunden.')).toBeVisible();
  await page.getByLabel('Grund der Korrektur').fill('Vor Ort gesehen');
  await page.getByRole('button', { name: 'Prüfung des Vorschlags bestätigen' }).click();
  await expect(number).toBeHidden();
  await expect(rowOf('KVz 306')).toContainText('Bestätigt');
  await expect(rowOf('KVz 306').getByRole('button')).toBeFocused();

  await open('KVz 302');
  await page.getByLabel('Grund der Korrektur').fill('Doppelt');
  await open('KVz 301');
  await page.getByRole('button', { name: 'Änderungen verwerfen' }).click();
  await expect(number).toHaveValue('KVz 301');
  await expect(page.getByLabel('Grund der Korrektur')).toHaveValue('');
});
