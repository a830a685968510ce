import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../editingFixtures.ts';
import { ObjectSourceLinks } from './ObjectSourceLinks.tsx';

const kvzId = 'bbbbbbbb-0000-4000-8000-000000000001';
const documentId = 'bbbbbbbb-0000-4000-8000-000000000002';
const regions = Array.from({ length: 7 }, (_, index) => ({
  id: `cccccccc-0000-4000-8000-00000000000${index}`,
  documentId,
  pageNumber: index + 1,
  title: 'Faserkonzept',
  documentVersion: 'v2',
  note: null,
  isCurrent: index < 6,
}));

it('sends no further requests in a project without documents', async () => {
  const asked = showLinks(0);
  await expect.poll(() => asked).toHaveLength(1);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(asked).toEqual([`GET /api/projects/${projectId}/documents?page=1`]);
});

it('lists the places in documents that an object was taken from, page by page', async () => {
  showLinks(1);
  await page.getByText('Herkunft der Daten · 7').click();
  await expect.poll(() => page.getByRole('link').all()).toHaveLength(5);
  await page.getByRole('button', { name: 'Weiter' }).click();
  await expect.poll(() => page.getByRole('link').all()).toHaveLength(2);
  const last = page.getByRole('link', { name: 'Faserkonzept v2 · Seite 7 · Frühere Version' });
  const address = `/projects/${projectId}/documents/${documentId}?page=7&region=${regions[6]?.id}`;
  await expect.element(last).toHaveAttribute('href', address);
  await expect.element(page.getByRole('button', { name: 'Zurück' })).toBeEnabled();
});

function showLinks(documentCount: number) {
  const asked: string[] = [];
  renderWithServer(<ObjectSourceLinks projectId={projectId} kind="Kvz" id={kvzId} />, (to) => {
    asked.push(to);
    if (to.includes('/documents')) return { total: documentCount };
    const shown = to.endsWith('page=1') ? regions.slice(0, 5) : regions.slice(5);
    return { items: { [kvzId]: { regions: shown, total: 7, origin: null } } };
  });
  return asked;
}
