import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { makeEntry, plan } from '../recognition/recognitionFixtures.ts';
import { ImportDraftPanel } from './ImportDraftPanel.tsx';

it('continues with a new entry after it was saved, and then lets the user begin the next one', async () => {
  const entry = makeEntry(1);
  renderWithServer(<ImportDraftPanel projectId={projectId} documentId={plan.id} />, (to) => {
    if (to.endsWith('/import-draft')) return { revision: { id: entry.revisionId } };
    return to.startsWith('POST') || to.endsWith(entry.id) ? entry : { items: [], total: 0 };
  });
  const add = page.getByRole('button', { name: 'Vorläufigen Eintrag anlegen' });
  const number = page.getByLabelText('Nummer');
  await add.click();
  await number.fill('301');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await expect.element(page.getByRole('heading', { name: 'KVz · 301' })).toBeVisible();
  await expect.element(number).toHaveValue('301');
  await add.click();
  await expect.element(number).toHaveValue('');
});
