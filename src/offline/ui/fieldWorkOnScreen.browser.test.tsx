import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { useDeviceOfflineState } from '../hooks/useDeviceOfflineState.ts';
import { useOfflineData } from '../hooks/useOfflineData.ts';
import { applyPendingOperations } from '../packages/applyPendingOperations.ts';
import { CREW, createTestServer } from '../testing/createTestServer.ts';
import { openTestWindow, tickCabinet } from '../testing/openTestWindow.ts';
import { renderWithLayer } from '../testing/renderWithLayer.tsx';
import { testId } from '../testing/workFixtures.ts';
import { OfflineDataProvider } from './OfflineDataProvider.tsx';
import { SyncControl } from './SyncControl.tsx';

function Screen() {
  const { booting, identity } = useDeviceOfflineState({
    serverUser: CREW,
    verified: true,
    unreachable: false,
    unauthorized: false,
  });
  return (
    <OfflineDataProvider viewerId={identity?.id} localOnly={false}>
      <h1>{booting ? 'booting' : identity?.name}</h1>
      <SyncControl viewerId={identity?.id} />
      <Cabinet />
    </OfflineDataProvider>
  );
}

function Cabinet() {
  const { packages, operations } = useOfflineData();
  const [stored] = packages;
  if (!stored) return <p>no package</p>;
  const { snapshots } = applyPendingOperations(stored, operations);
  const pipes = snapshots.find(({ id }) => id === testId('kvz1'))?.data.checklist?.[0];
  const source = pipes?.local ? 'queued' : pipes?.confirmedOverlay ? 'confirmed' : 'stored';
  return <p>{`pipes ${pipes?.completed ? 'done' : 'open'}, ${source}`}</p>;
}

test('shows downloaded data after the sign-in, and a checked item immediately and after its delivery', async () => {
  const { layer, device, close } = openTestWindow(createTestServer(), crypto.randomUUID());
  renderWithLayer(<Screen />, {}, layer);
  await expect.element(page.getByRole('heading', { name: CREW.name })).toBeVisible();
  await expect.element(page.getByText('pipes open, stored')).toBeVisible();

  device.isOnline = false;
  await tickCabinet(layer, true);
  await expect.element(page.getByText('pipes done, queued')).toBeVisible();
  const control = page.getByRole('button', { name: 'Synchronisierung' });
  await expect.element(control).toHaveTextContent('1');

  device.isOnline = true;
  await layer.runSync(true);
  await expect.element(page.getByText('pipes done, stored')).toBeVisible();
  await expect.element(control).toHaveClass('synced');

  layer.lockVault();
  await expect.element(page.getByText('no package')).toBeVisible();
  close();
});
