import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { PreparationState, StoredPackage } from '../offlineTypes.ts';
import { renderWithLayer } from '../testing/renderWithLayer.tsx';
import { testPackage, USER_ID } from '../testing/workFixtures.ts';
import { PreparationStatus } from './PreparationStatus.tsx';

const idle: PreparationState = { running: false, projects: 0, ready: 0, partial: 0, error: '' };
const packageWith = (complete: boolean): StoredPackage => ({
  ...testPackage([]),
  preparation: { totalObjects: 2, loadedObjects: complete ? 2 : 1, complete },
});

test.each<[string, StoredPackage[], Partial<PreparationState>, string]>([
  ['nothing is stored', [], {}, 'Offline-Daten noch nicht verfügbar'],
  ['all projects are stored', [packageWith(true)], { projects: 1 }, 'Offline vorbereitet: 1 von 1 Projekten'],
  [
    'one project is incomplete',
    [packageWith(true), packageWith(false)],
    {},
    'Offline teilweise vorbereitet: 1 von 2',
  ],
  [
    'the server lists more projects than are stored',
    [packageWith(true)],
    { projects: 45 },
    'Offline teilweise vorbereitet: 1 von 45',
  ],
])('shows how many projects are available offline if %s', async (_, packages, record, text) => {
  renderWithLayer(
    <PreparationStatus viewerId={USER_ID} />,
    { packages, records: { preparation: { ...idle, ...record, updatedAt: '' } } },
    { getPreparationState: () => idle },
  );
  await expect.element(page.getByRole('status')).toHaveTextContent(text);
});

test('shows no text while the vault is being read', async () => {
  const readVaultRecords = () => new Promise<never>(() => {});
  renderWithLayer(
    <PreparationStatus viewerId={USER_ID} />,
    {},
    {
      getPreparationState: () => idle,
      readVaultRecords,
    },
  );
  await expect.element(page.getByRole('status')).toBeEmptyDOMElement();
});

test('shows the progress of a running download, and offers a retry after a failure', async () => {
  let state: PreparationState = { ...idle, running: true, projects: 3, ready: 1 };
  const prepareOfflinePackages = vi.fn(async () => {});
  const { raise } = renderWithLayer(
    <PreparationStatus />,
    {
      packages: [packageWith(true)],
      records: { preparation: { ...idle, error: 'RATE_LIMITED', updatedAt: '' } },
    },
    { getPreparationState: () => state, prepareOfflinePackages },
  );
  await expect.element(page.getByRole('status')).toHaveTextContent('Offline-Vorbereitung: 1 von 3 Projekten');
  state = idle;
  raise();
  await userEvent.click(page.getByRole('button', { name: 'Erneut versuchen' }));
  expect(prepareOfflinePackages).toHaveBeenCalledWith(true);
});
