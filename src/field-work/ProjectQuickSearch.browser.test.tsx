import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { DraftStoreProvider } from '../editing/forms/DraftStoreProvider.tsx';
import { OfflineDataContext } from '../offline/hooks/useOfflineData.ts';
import { renderWithLayer } from '../offline/testing/renderWithLayer.tsx';
import { PROJECT_ID, testPackage } from '../offline/testing/workFixtures.ts';
import { ProjectQuickSearch } from './ProjectQuickSearch.tsx';

test('keeps the search text when the device’s page replaces the server’s page', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ objects: [], items: [], total: 0 }));
  const field = page.getByRole('searchbox');
  const pageOf = (source: string) => (
    <DraftStoreProvider>
      <ProjectQuickSearch key={source} projectId="p" />
    </DraftStoreProvider>
  );
  const { show } = renderWithLayer(pageOf('server'));
  await field.fill('KVz 2');
  show(pageOf('device'));
  await expect.element(field).toHaveValue('KVz 2');
});

test.each([
  ['only part of the project', 'Dazu ist auf diesem Gerät nichts gespeichert', false],
  ['the whole project', 'Keine passenden Objekte oder Kabel gefunden', true],
])('without a network, says that nothing was found on a device with %s', async (_, text, complete) => {
  const stored = testPackage([], { preparation: { totalObjects: 1, loadedObjects: 0, complete } });
  renderWithLayer(
    <OfflineDataContext value={{ localOnly: true, ready: true, packages: [stored], operations: [] }}>
      <DraftStoreProvider>
        <ProjectQuickSearch projectId={PROJECT_ID} />
      </DraftStoreProvider>
    </OfflineDataContext>,
  );
  await page.getByRole('searchbox').fill('KVz 2');
  await expect.element(page.getByRole('status')).toHaveTextContent(text);
});
