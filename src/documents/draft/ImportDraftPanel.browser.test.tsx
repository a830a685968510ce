import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { GuardForTest } from '../../editing/forms/GuardForTest.tsx';
import { makeEntry, makeId, plan } from '../recognition/recognitionFixtures.ts';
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

it('keeps a begun correction on the screen when a colleague’s analysis replaces the draft', async () => {
  const entry = makeEntry(1);
  const drafts = [entry.revisionId, makeId(4), makeId(4)];
  renderWithServer(
    <GuardForTest>
      <ImportDraftPanel projectId={projectId} documentId={plan.id} />
    </GuardForTest>,
    (to) => {
      if (to.endsWith('/import-draft')) return { revision: { id: drafts.shift() ?? makeId(4) } };
      if (to.includes(makeId(4))) return Response.json({ code: 'NOT_FOUND' }, { status: 404 });
      return to.endsWith(entry.id) ? entry : { items: [entry], total: 1 };
    },
    `/?entry=${entry.id}`,
  );
  const number = page.getByLabelText('Nummer');
  await number.fill('302');
  // Refetches twice: the first answer is on the screen by the time the second one is requested.
  function refetch() {
    window.dispatchEvent(new Event('visibilitychange'));
    return drafts;
  }
  await expect.poll(refetch).toHaveLength(0);
  await expect.element(number).toHaveValue('302');
});
