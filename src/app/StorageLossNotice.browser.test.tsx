import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from '../core/ui/renderForTest.ts';
import { type DraftStore, DraftStoreContext } from '../editing/forms/DraftStoreContext.ts';
import { StorageLossNotice } from './StorageLossNotice.tsx';

test('reloads the page after the loss of the database, but only once all input is saved', async () => {
  const reload = vi.fn();
  const dirty = new Map([['comment', true]]);
  const drafts: DraftStore = { store: new Map(), dirty, shown: new Map() };
  renderForTest(
    <DraftStoreContext value={drafts}>
      <StorageLossNotice reload={reload} />
    </DraftStoreContext>,
  );
  const notice = page.getByText('laden Sie die App neu');
  await vi.waitFor(() => {
    window.dispatchEvent(new Event('nrv:storage-lost'));
    notice.element();
  });
  expect(reload).not.toHaveBeenCalled();
  dirty.clear();
  await expect.poll(() => reload).toHaveBeenCalled();
});
