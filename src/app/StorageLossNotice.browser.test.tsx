import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from '../core/ui/renderForTest.ts';
import { StorageLossNotice } from './StorageLossNotice.tsx';

test('offers to reload the page after the loss of the database', async () => {
  renderForTest(<StorageLossNotice />);
  const notice = page.getByRole('alert');
  await vi.waitFor(() => {
    window.dispatchEvent(new Event('nrv:storage-lost'));
    notice.element();
  });
  await expect.element(notice.getByRole('button')).toHaveTextContent('App neu laden');
});
