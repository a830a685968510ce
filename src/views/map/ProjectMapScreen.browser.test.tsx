import { Route, Routes } from 'react-router';
import { expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { MapModel, MapObject } from '../../core/contracts/mapModel.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { OfflineDataContext } from '../../offline/hooks/useOfflineData.ts';
import { testObject, testPackage } from '../../offline/testing/workFixtures.ts';
import { ProjectMapScreen } from './ProjectMapScreen.tsx';

const cards = page.getByRole('article');
const search = page.getByRole('searchbox');
const tab = (name: RegExp) => page.getByRole('tab', { name });
const button = (name: string) => page.getByRole('button', { name });

it('renders more of a long list while the user scrolls, but always searches all of it', async () => {
  showMap(makeMap(100));
  await expect.element(tab(/^Alle/)).toHaveTextContent('Alle (100)');
  await expect.element(cards.first()).toBeVisible();
  const drawnFirst = cards.elements().length;
  expect(drawnFirst).toBeLessThan(100);
  await expect
    .poll(() => {
      cards.last().element().scrollIntoView();
      return cards.elements().length;
    })
    .toBe(100);
  await search.fill(' FEUCHT ');
  await expect.element(cards).toHaveTextContent('KVz 99');
});

it('renders as many objects as before when the user returns to the list', async () => {
  const { show } = showMap(makeMap(100));
  await expect.element(cards.first()).toBeVisible();
  await expect
    .poll(() => {
      cards.last().element().scrollIntoView();
      return cards.elements().length;
    })
    .toBe(100);
  show(<p>An object</p>);
  await expect.element(page.getByText('An object')).toBeVisible();
  show(screen);
  await expect.element(cards.first()).toBeInTheDocument();
  expect(cards.elements()).toHaveLength(100);
});

it('keeps typed coordinates when the filter or the search changes', async () => {
  showMap(makeMap(100));
  await search.fill('KVz 98');
  await cards.filter({ hasText: 'KVz 98' }).getByRole('button', { name: 'Koordinaten eingeben' }).click();
  await page.getByLabelText('Breitengrad').fill('52,5');
  await search.fill('');
  await tab(/^PoP/).click();
  await expect.element(page.getByLabelText('Breitengrad')).toHaveValue('52,5');
  await tab(/^Alle/).click();
  await expect.element(page.getByLabelText('Breitengrad')).toHaveValue('52,5');
});

it('names an object without its own name by its address or its kind', async () => {
  const id = '3f0c8a4e-5b1d-4c2e-9f6a-7d8e9b0a1c2d';
  const [first, second] = [makeKvz(1), makeKvz(2)];
  showMap(
    mapOf([
      { ...first, label: id },
      { ...second, label: `INTERNAL-${id}`, address: '' },
    ]),
  );
  await expect.element(page.getByRole('heading', { name: 'Ring 1' })).toBeVisible();
  await expect.element(page.getByRole('heading', { name: 'KVz' })).toBeVisible();
});

it('repeats the address lookup by itself when the connection returns after a lost answer', async () => {
  const found = makeKvz(1);
  let hasFound = false;
  let isAway = false;
  const answer = (to: string) => {
    if (to.startsWith('POST') && !hasFound) {
      hasFound = true;
      isAway = true;
    }
    if (isAway) throw new TypeError('Failed to fetch');
    if (to.startsWith('POST')) return { updated: 0, skipped: 1, failed: [] };
    return mapOf([hasFound ? found : { ...found, latitude: null, longitude: null }]);
  };
  renderWithServer(screen, answer, '/projects/p/map');
  await button('Koordinaten aus Adressen ermitteln').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  isAway = false;
  window.dispatchEvent(new Event('online'));
  await expect.element(cards).toHaveTextContent('52.500000, 13.400000');
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

it('keeps the whole map when the connection is lost, even if the device has only a part of the project', async () => {
  const { show } = renderWithServer(screenOver(false), () => makeMap(3), '/projects/p/map');
  await expect.element(tab(/^Alle/)).toHaveTextContent('Alle (3)');

  show(screenOver(true));
  await expect.element(button('Projektkarte öffnen (.kml)')).toBeVisible();
  await expect.element(tab(/^Alle/)).toHaveTextContent('Alle (3)');
  await expect.element(page.getByText(/^Offline-Objekte/)).not.toBeInTheDocument();
});

it('says on the screen and in the exported file that the device has only a part of the project', async () => {
  const create = vi.spyOn(URL, 'createObjectURL');
  onTestFinished(() => create.mockRestore());
  renderWithServer(screenOver(true), vi.fn(), '/projects/p/map');
  await expect.element(page.getByText('Offline-Objekte: 1 von 3')).toBeVisible();
  await button('Projektkarte öffnen (.kml)').click();
  await expect.poll(() => create).toHaveBeenCalled();
  const [file] = create.mock.lastCall ?? [];
  const text = file instanceof Blob ? await file.text() : '';
  expect(text).toContain('  <description>Offline-Objekte: 1 von 3</description>');

  await tab(/^Muffen/).click();
  await expect
    .element(page.getByRole('heading', { name: 'auf diesem Gerät nichts gespeichert' }))
    .toBeVisible();
});

it('saves no file if a gateway answers in place of the server', async () => {
  const map = makeMap(1);
  const counts = { ...map.counts, geocodedObjects: 1 };
  renderWithServer(
    screen,
    (to) => (to.endsWith('/export/kmz') ? new Response('<html>') : { ...map, counts }),
    '/projects/p/map',
  );
  await button('Projektkarte öffnen (.kmz)').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('nicht erreichbar');
  await expect.element(page.getByRole('status')).not.toBeInTheDocument();
});

/** The map screen on a device that has one of the project's three cabinets. */
function screenOver(localOnly: boolean) {
  const stored = testPackage([[testObject('KVz 1', { id: 'k1', latitude: 52, longitude: 13 }), {}]], {
    project: { id: 'p', name: 'Nord' },
    preparation: { totalObjects: 3, loadedObjects: 1, complete: false },
  });
  return (
    <OfflineDataContext value={{ localOnly, ready: true, packages: [stored], operations: [] }}>
      {screen}
    </OfflineDataContext>
  );
}

const screen = (
  <Routes>
    <Route path="/projects/:id/map" element={<ProjectMapScreen user={{ role: 'ADMIN' }} />} />
  </Routes>
);

function showMap(map: MapModel) {
  return renderWithServer(screen, () => map, '/projects/p/map');
}

function makeMap(size: number): MapModel {
  return mapOf(Array.from({ length: size }, (_, index) => makeKvz(index)));
}

function mapOf(objects: MapObject[]): MapModel {
  const counts = { totalObjects: objects.length, geocodedObjects: 0, missingCoordinatesObjects: 0 };
  return { project: { id: 'p', name: 'Nord', locality: '', status: 'ACTIVE' }, counts, objects };
}

function makeKvz(number: number): MapObject {
  const text = number === 99 ? 'Sehr feucht' : 'Trocken';
  return {
    ...{ id: `k${number}`, kind: 'Kvz', coordKind: 'Kvz', coordTargetId: `k${number}`, version: 1 },
    ...{ label: `KVz ${number}`, number: `KVz ${number}`, address: `Ring ${number}`, status: 'NOT_STARTED' },
    ...{ latitude: 52.5, longitude: 13.4 },
    comments: [{ id: 'c', text, createdAt: '2026-05-04T08:00:00Z', authorName: 'Anna' }],
  };
}
