import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { ApiError } from '../../core/api/ApiError.ts';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { SaveStatus } from './SaveStatus.tsx';

it.each([
  [0, 'Keine Verbindung', true],
  [409, 'Nicht gespeichert', false],
  [503, 'Nicht gespeichert', true],
])('after an error with status %i, shows "%s" and offers a retry: %s', async (status, text, canRetry) => {
  const mutate = vi.fn();
  const variables = { path: '/x' };
  const error = new ApiError(status, 'CODE');
  const show = renderForTest(<SaveStatus mutation={{ status: 'error', error, variables, mutate }} />);
  await expect.element(page.getByText(text)).toBeVisible();
  const retry = page.getByRole('button', { name: 'Erneut versuchen' });
  if (!canRetry) return expect(retry.elements()).toEqual([]);
  await retry.click();
  // Must be the same object, since it contains the id of the request.
  expect(mutate.mock.calls[0]?.[0]).toBe(variables);
  show(<SaveStatus mutation={{ status: 'pending', error: null, variables, mutate }} />);
  // The button is removed. The focus moves to the element around it, which shows the result.
  await expect.poll(() => document.activeElement?.textContent).toBe('Wird gespeichert…');
});
