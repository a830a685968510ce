import { Route, Routes } from 'react-router';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { MapModel, MapObject } from '../../core/contracts/mapModel.ts';
import { showWithServer } from '../../core/ui/showWithServer.tsx';
import { ProjectMapScreen } from './ProjectMapScreen.tsx';

const cards = page.getByRole('article');
const search = page.getByRole('searchbox');
const tab = (name: RegExp) => page.getByRole('tab', { name });
const button = (name: string) => page.getByRole('button', { name });

it('a long list grows as one scrolls, and is searched whole', async () => {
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

it('neither a filter nor a search takes typed coordinates away', async () => {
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

it('what has no name of its own is called by its address or its kind', async () => {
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

it('reads the map anew after looking up addresses whose answer got lost', async () => {
  const found = makeKvz(1);
  const answers = [mapOf([{ ...found, latitude: null, longitude: null }]), mapOf([found])];
  const { sent } = showMap(() => answers.shift());
  await button('Koordinaten aus Adressen ermitteln').click();
  await expect.element(cards).toHaveTextContent('52.500000, 13.400000');
  await expect.element(page.getByRole('alert')).toBeVisible();
  const lookUp = { to: 'POST /api/projects/p/map/geocode', body: { overwriteExisting: false } };
  expect(sent).toEqual([lookUp, lookUp]);
});

function showMap(map: MapModel | (() => unknown)) {
  const screen = (
    <Routes>
      <Route path="/projects/:id/map" element={<ProjectMapScreen user={{ role: 'ADMIN' }} />} />
    </Routes>
  );
  const read = typeof map === 'function' ? map : () => map;
  const answer = (to: string) => (to.startsWith('GET') ? read() : Promise.reject(new TypeError()));
  return showWithServer(screen, answer, '/projects/p/map');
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
