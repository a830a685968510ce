import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { onDemand } from '../../core/ui/onDemand.tsx';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { ImportPdfViewerFallback } from './ImportPdfViewerFallback.tsx';

test('lets the user close the PDF viewer before it has loaded, and retry after a failure', async () => {
  const onClose = vi.fn();
  const fetchViewer = vi
    .fn(async () => () => <p>the viewer</p>)
    .mockRejectedValueOnce(new TypeError('Failed to fetch dynamically imported module'));
  const Viewer = onDemand(fetchViewer, ImportPdfViewerFallback);
  renderForTest(<Viewer sessionId="I" onClose={onClose} />);
  await expect.element(page.getByRole('alert')).toHaveTextContent('konnte nicht geladen werden');
  await userEvent.click(page.getByRole('button', { name: 'PDF schließen' }));
  expect(onClose).toHaveBeenCalledOnce();
  await userEvent.click(page.getByRole('button', { name: 'Erneut versuchen' }));
  await expect.element(page.getByText('the viewer')).toBeVisible();
});
