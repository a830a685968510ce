import { useQuery } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { MicroductBundle } from '../../core/contracts/bundles.ts';
import { VersionInput } from '../../core/contracts/fields.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { DraftStoreProvider } from '../../editing/forms/DraftStoreProvider.tsx';
import { BundleLocations } from './BundleLocations.tsx';
import { bundleQuery } from './bundleQueries.ts';

const idOf = (number: number) => `bbbbbbbb-0000-4000-8000-00000000000${number}`;

const stored: MicroductBundle = {
  id: idOf(0),
  projectId: idOf(9),
  designation: 'MRV 1',
  ductCount: 12,
  diameter: 7,
  note: null,
  version: 4,
  createdAt: '2026-03-01T08:00:00.000Z',
  updatedAt: '2026-03-01T08:00:00.000Z',
  locations: [1, 2, 3].map((number) => ({
    id: idOf(number),
    type: 'SCHACHT',
    objectId: idOf(number + 3),
    label: `S${number}`,
  })),
};

it('removes two places from a bundle in a row although the first answer is lost, without reporting a conflict', async () => {
  let bundle = stored;
  let isAway = false;
  const { sent } = renderWithServer(<Locations />, (to) => {
    if (isAway) throw new TypeError('Failed to fetch');
    if (to.startsWith('GET')) return bundle;
    const { version } = VersionInput.parse(sent.at(-1)?.body);
    if (version !== bundle.version) return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    const locations = bundle.locations.filter(({ id }) => !to.endsWith(id));
    bundle = { ...bundle, version: version + 1, locations };
    if (version > stored.version) return {};
    isAway = true;
    throw new TypeError('Failed to fetch');
  });
  await page.getByRole('button', { name: 'Löschen · S1' }).click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  isAway = false;
  await page.getByRole('button', { name: 'Löschen · S2' }).click();
  await expect.element(page.getByRole('link', { name: 'S2' })).not.toBeInTheDocument();
  await expect.element(page.getByRole('link', { name: 'S1' })).not.toBeInTheDocument();
  await expect.element(page.getByRole('link', { name: 'S3' })).toBeVisible();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  expect(sent.map(({ body }) => body)).toEqual([{ version: 4 }, { version: 5 }]);
});

it('leaves no unsaved choice behind if a place is added after the page was left', async () => {
  const answer = Promise.withResolvers<object>();
  const found = { id: idOf(7), label: 'S4' };
  const inStore = (content: ReactNode) => <DraftStoreProvider owner="office">{content}</DraftStoreProvider>;
  const { sent, show } = renderWithServer(inStore(<Locations />), (to) => {
    if (to.startsWith('POST')) return answer.promise;
    return to.includes('/object-search/') ? { items: [found], total: 1 } : stored;
  });
  const add = page.getByRole('button', { name: 'Verlauf ergänzen' });
  await add.click();
  await page.getByRole('combobox', { name: 'Schacht' }).selectOptions('S4');
  await add.last().click();
  await expect.poll(() => sent).toHaveLength(1);
  show(inStore(null));
  await expect.element(add.first()).not.toBeInTheDocument();
  const canReload = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(canReload()).toBe(false);
  answer.resolve({});
  await expect.poll(canReload).toBe(true);
});

function Locations() {
  const { data } = useQuery(bundleQuery(stored.projectId, stored.id));
  return data && <BundleLocations bundle={data} isAdmin />;
}
