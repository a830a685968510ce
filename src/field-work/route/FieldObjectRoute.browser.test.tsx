import { Route, Routes } from 'react-router';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { lateRecords } from '../../core/api/lateRecords.ts';
import type { User } from '../../core/contracts/accounts.ts';
import type { DeviceOfflineState } from '../../offline/offlineTypes.ts';
import { CREW, createTestServer, refuse, type TestServer } from '../../offline/testing/createTestServer.ts';
import { openTestWindow, prepareDevice } from '../../offline/testing/openTestWindow.ts';
import { renderWithLayer } from '../../offline/testing/renderWithLayer.tsx';
import { PROJECT_ID, testId } from '../../offline/testing/workFixtures.ts';
import { OfflineDataProvider } from '../../offline/ui/OfflineDataProvider.tsx';
import { FieldObjectRoute } from './FieldObjectRoute.tsx';

const downloads = /offline\/package\?ids=/;
const newCabinet = `/projects/${PROJECT_ID}/kvz/${testId('kvz3')}`;
const checklistTile = page.getByRole('link', { name: /Checkliste/ });
const serverScreen = page.getByRole('textbox', { name: 'server' });

interface Options {
  readonly localOnly?: boolean;
  readonly role?: User['role'];
  readonly disturb?: (server: TestServer) => void;
  /** Why the device's vault isn't open. */
  readonly device?: Partial<DeviceOfflineState>;
}

/** Opens the page of a cabinet that was created after the device had been prepared. */
async function openNewCabinet(options: Options = {}) {
  const { localOnly = false, role = 'EMPLOYEE', disturb, device } = options;
  vi.stubGlobal('fetch', async () => Response.json({}));
  const server = createTestServer();
  const { layer, close } = openTestWindow(server, crypto.randomUUID());
  await prepareDevice(layer);
  server.cabinetIds.push(testId('kvz3'));
  disturb?.(server);
  const screen = <FieldObjectRoute user={{ ...CREW, role }} serverDetails={<input aria-label="server" />} />;
  const surround = (isServerAway: boolean) => (
    <OfflineDataProvider viewerId={CREW.id} localOnly={isServerAway}>
      <Routes>
        <Route path="/projects/:id/kvz/:kvzId/:section?" element={screen} />
      </Routes>
    </OfflineDataProvider>
  );
  if (device !== undefined) {
    layer.lockVault();
    const closed = { booting: false, error: '', ...device };
    vi.spyOn(layer.deviceBootstrap, 'getState').mockReturnValue(closed);
  }
  const { show } = renderWithLayer(surround(localOnly), {}, layer, newCabinet);
  return {
    server,
    layer,
    close,
    letServerGo: () => show(surround(true)),
    letServerCome: () => show(surround(false)),
  };
}

test('fetches an object that the device lacks, only once, and shows that it is loading until then', async () => {
  const shown: string[] = [];
  const watcher = new MutationObserver(() => shown.push(document.body.textContent));
  watcher.observe(document.body, { childList: true, subtree: true });
  const { server, close } = await openNewCabinet();
  await expect.element(checklistTile).toBeVisible();
  watcher.disconnect();
  expect(server.count(downloads)).toBe(1);
  expect(shown.filter((text) => text.includes('ohne Internet'))).toEqual([]);
  close();
});

test('keeps showing a refusal by the server, and retries only at the user’s request', async () => {
  const { server, layer, close } = await openNewCabinet({
    disturb: (from) => from.injectFault(downloads, refuse(403, 'FORBIDDEN')),
  });
  const alert = page.getByRole('alert');
  await expect.element(alert).toHaveTextContent('keine Berechtigung');
  layer.events.dispatchEvent(new Event('nrv:offline-change'));
  await new Promise((resolve) => setTimeout(resolve, 300));
  await expect.element(alert).toBeVisible();
  expect(server.count(downloads)).toBe(1);

  await page.getByRole('button', { name: 'Erneut versuchen' }).click();
  await expect.element(checklistTile).toBeVisible();
  close();
});

test.each([
  ['can’t be opened', { error: 'OFFLINE_QUOTA' }],
  ['must be migrated first', { legacy: CREW.id }],
])('shows a crew the server’s screen if the device’s vault %s', async (_, device) => {
  const { close } = await openNewCabinet({ device });
  await expect.element(serverScreen).toBeEnabled();
  close();
});

test('notes an entry that failed because the vault was locked, which closes its screen', async () => {
  const { layer, close } = await openNewCabinet();
  await checklistTile.click();
  const pipes = page.getByRole('checkbox', { name: 'Rohrmontage' });
  await expect.element(pipes).toBeVisible();
  vi.spyOn(SubtleCrypto.prototype, 'encrypt').mockImplementationOnce(async () => {
    layer.lockVault();
    return new ArrayBuffer();
  });
  await pipes.click();
  await expect.poll(() => lateRecords.list()).toMatchObject([{ userId: CREW.id, found: [] }]);
  close();
});

test('says that an object isn’t on the device while the server can’t be used', async () => {
  const { server, close } = await openNewCabinet({ localOnly: true });
  await expect.element(page.getByText('ohne Internet noch nicht verfügbar')).toBeVisible();
  expect(server.count(downloads)).toBe(0);
  close();
});

test('leads a crew from the server’s screen back to its work, even after the connection is lost', async () => {
  const { close, letServerGo } = await openNewCabinet();
  const details = page.getByRole('link', { name: 'Weitere Details (online)' });
  await details.click();
  await expect.element(serverScreen).toBeEnabled();
  letServerGo();
  await expect.element(serverScreen).toBeDisabled();
  await page.getByRole('link', { name: 'Zurück zur Feldarbeit' }).click();
  await expect.element(checklistTile).toBeVisible();
  await expect.element(details).not.toBeInTheDocument();
  close();
});

test('shows an administrator the device’s data until the server is available', async () => {
  const { layer, close, letServerGo, letServerCome } = await openNewCabinet({
    localOnly: true,
    role: 'ADMIN',
  });
  await layer.refreshPackage(PROJECT_ID);
  await expect.element(checklistTile).toBeVisible();
  await expect.element(serverScreen).not.toBeInTheDocument();
  letServerCome();
  await expect.element(serverScreen).toBeEnabled();
  // An open screen of the server stays readable.
  letServerGo();
  await expect.element(serverScreen).toBeDisabled();
  close();
});
