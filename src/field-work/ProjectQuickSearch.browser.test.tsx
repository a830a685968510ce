import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { DraftStoreProvider } from '../editing/forms/DraftStoreProvider.tsx';
import { renderWithLayer } from '../offline/testing/renderWithLayer.tsx';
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
