import { Route, Routes } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { WorkObjectKind } from '../../core/contracts/work.ts';
import { OfflineDataContext } from '../../offline/hooks/useOfflineData.ts';
import type { StoredPackage } from '../../offline/offlineTypes.ts';
import { CREW } from '../../offline/testing/createTestServer.ts';
import { renderWithLayer } from '../../offline/testing/renderWithLayer.tsx';
import { PROJECT_ID, testObject, testPackage } from '../../offline/testing/workFixtures.ts';
import { OfflineProjectScreen } from './OfflineProjectScreen.tsx';

test('turns each list of the work overview by itself, and returns all of them to page 1 for a search', async () => {
  const make = (kind: WorkObjectKind, count: number) =>
    Array.from({ length: count }, (_, at) => [testObject(`${kind} ${at + 1}`, { kind }), {}] as const);
  const stored = testPackage([...make('Kvz', 57), ...make('Muffe', 30), ...make('Pop', 3)]);
  show(stored, 'work.title');
  const next = page.getByRole('button', { name: 'Weiter' });
  const row = (name: string) => page.getByText(name, { exact: true }).first();
  await next.first().click();
  await expect.element(row('Kvz 26')).toBeVisible();
  await next.first().click();
  await expect.element(row('Kvz 57')).toBeVisible();
  await expect.element(row('Muffe 1')).toBeVisible();
  await next.last().click();
  await expect.element(row('Muffe 26')).toBeInViewport();
  await expect.element(row('Kvz 57')).toBeVisible();
  await expect.element(row('Pop 3')).toBeVisible();

  await page.getByRole('searchbox').first().fill('e');
  await expect.element(row('Muffe 1')).toBeVisible();
});

test.each(['kvz', 'cables', 'splices', 'comments', 'history'])(
  'says that the list "%s" may lack entries if the device has only part of the project',
  async (section) => {
    const preparation = { totalObjects: 260, loadedObjects: 200, complete: false };
    show(testPackage([], { preparation }), section);
    await expect.element(page.getByText(/^Nur heruntergeladene Objekte/)).toBeVisible();
    await expect.element(page.getByText('Keine Einträge')).toBeVisible();
  },
);

test('doesn’t say that a list may lack entries if the device has the whole project', async () => {
  show(testPackage([], { preparation: { totalObjects: 0, loadedObjects: 0, complete: true } }), 'splices');
  await expect.element(page.getByText('Keine Einträge')).toBeVisible();
  await expect.element(page.getByText(/^Nur heruntergeladene Objekte/)).not.toBeInTheDocument();
});

function show(stored: StoredPackage, section: string) {
  renderWithLayer(
    <OfflineDataContext value={{ localOnly: true, ready: true, packages: [stored], operations: [] }}>
      <Routes>
        <Route path="/projects/:id/:section" element={<OfflineProjectScreen user={CREW} />} />
      </Routes>
    </OfflineDataContext>,
    {},
    {},
    `/projects/${PROJECT_ID}/${section}`,
  );
}
