import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { CableEnd } from '../../core/contracts/cables.ts';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { makeCable, makeEnd, projectId } from '../editingFixtures.ts';
import { CableEndPanel } from './CableEndPanel.tsx';

const marker = page.getByLabelText('Werksmarkierung (m)');
const save = page.getByRole('button', { name: 'Speichern' });

it('keeps the input and its version when the cable is refetched', async () => {
  const answer = vi.spyOn(window, 'fetch').mockImplementation(async () => refusal('STALE_WRITE'));
  const show = renderForTest(panel(makeEnd({ version: 4, marker: 20 })));
  await marker.fill('21,5');
  show(panel(makeEnd({ version: 5, marker: 19, physicalLabelInstalled: true })));
  await expect.element(marker).toHaveValue('21,5');
  await save.click();
  await page.getByRole('button', { name: 'Aktuelle Daten laden' }).click();
  expect(sentBody(answer)).toEqual({
    version: 4,
    marker: 21.5,
    markerIssue: null,
    physicalLabelInstalled: false,
  });
  await expect.element(page.getByRole('checkbox')).toBeChecked();
  await expect.element(marker).toHaveValue('21,5');
});

it('shows the refetched record after its own save', async () => {
  vi.spyOn(window, 'fetch').mockImplementation(async () => Response.json({}));
  const show = renderForTest(panel(makeEnd({ version: 4, marker: 20 })));
  await marker.fill('');
  await save.click();
  await expect.element(page.getByText('Änderungen gespeichert.')).toBeVisible();
  show(panel(makeEnd({ version: 6, marker: 22 })));
  await expect.element(marker).toHaveValue('22');
});

const cache = new QueryClient();

function panel(end: CableEnd) {
  return (
    <QueryClientProvider client={cache}>
      <CableEndPanel projectId={projectId} cable={makeCable()} end={end} user={{ role: 'ADMIN' }} />
    </QueryClientProvider>
  );
}

function refusal(code: string) {
  return Response.json({ code }, { status: 409 });
}

function sentBody(fetch: { readonly mock: { readonly calls: readonly Parameters<typeof window.fetch>[] } }) {
  return JSON.parse(String(fetch.mock.calls[0]?.[1]?.body));
}
