import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { PhotoStorageSettings } from './PhotoStorageSettings.tsx';

it('doesn’t show “saved” after a failed save', async () => {
  const drive = { clientId: 'app', isConfigured: true, redirectUri: 'https://nrv.example/back' };
  const state = { provider: 'LOCAL_SERVER', status: '', providers: { googleDrive: drive, onedrive: drive } };
  const saves = [{}, Response.json({ code: 'SERVER_ERROR' }, { status: 500 })];
  renderWithServer(<PhotoStorageSettings />, (to) => (to.startsWith('PUT') ? saves.shift() : state));

  const save = page.getByRole('button', { name: 'Speichern' });
  const saved = page.getByText('OAuth-Einstellungen gespeichert.');
  await save.click();
  await expect.element(saved).toBeVisible();
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(saved).not.toBeInTheDocument();
});

it('doesn’t undo a colleague’s change of the client ID when only the folder is changed', async () => {
  const drive = { clientId: 'app', hasClientSecret: true, rootFolderName: 'Fotos' };
  let googleDrive = drive;
  const { sent } = renderWithServer(<PhotoStorageSettings />, () => ({
    provider: 'LOCAL_SERVER',
    providers: { googleDrive, onedrive: drive },
  }));
  await page.getByRole('textbox', { name: 'Stammordner' }).fill('Baufotos');
  googleDrive = { ...drive, clientId: 'new-app' };
  await page.getByRole('button', { name: 'Speichern' }).click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Die Daten wurden inzwischen geändert.');
  expect(sent).toEqual([]);
});
