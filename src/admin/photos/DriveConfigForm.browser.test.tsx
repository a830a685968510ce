import { useState } from 'react';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { PhotoStorageState } from '../../core/contracts/photoStorage.ts';
import { showWithServer } from '../../core/ui/showWithServer.tsx';
import { DriveConfigForm } from './DriveConfigForm.tsx';
import { useFailures } from './useFailures.ts';

const config = {
  clientId: 'client',
  tenantId: '',
  rootFolderName: 'Fotos',
  isConfigured: true,
  hasClientSecret: true,
  secretSource: '',
  redirectUri: 'https://server.example/back',
};
const state: PhotoStorageState = {
  provider: 'LOCAL_SERVER',
  status: 'DISCONNECTED',
  accountEmail: '',
  providers: { googleDrive: config, onedrive: config },
};

it('calls a save good only when it went well', async () => {
  let isRefused = false;
  showWithServer(<Form />, () => (isRefused ? Response.json({ code: 'FORBIDDEN' }, { status: 403 }) : state));
  const save = page.getByRole('button');
  await save.last().click();
  await expect.element(page.getByRole('status')).toBeVisible();
  isRefused = true;
  await save.last().click();
  await expect.element(page.getByText('1 failure')).toBeVisible();
  expect(page.getByRole('status').elements()).toEqual([]);
});

function Form() {
  const failures = useFailures();
  const [isSaved, setIsSaved] = useState(false);
  return (
    <>
      <p>{failures.standing.length} failure</p>
      <DriveConfigForm
        drive="GOOGLE_DRIVE"
        config={config}
        loadedState={state}
        failures={failures}
        isSaved={isSaved}
        onSaved={() => setIsSaved(true)}
      />
    </>
  );
}
