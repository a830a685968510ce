/*
 * Checks which copy of an object wins when the device's map is laid over the fetched one. Object
 * `a` is in both maps with varying versions, while `b` is only in the fetched map and must remain.
 * The status of each object names the map it comes from, so the result shows which copy was taken.
 */
import { expect, it } from 'vitest';
import type { MapModel, MapObject } from '../../core/contracts/mapModel.ts';
import { layOverFetched } from './layOverFetched.ts';

// Equal versions are the limiting case: the device's copy wins at 2 against 2 and loses only at 2
// against 3.
it.each([
  [
    'shows the fetched object if its coordinates are newer than the device’s',
    { version: 3 },
    { version: 2 },
    'fetched',
  ],
  ['shows the device’s object if both have the same coordinates', { version: 2 }, { version: 2 }, 'device'],
  ['shows the device’s object if its coordinates are newer', { version: 2 }, { version: 3 }, 'device'],
] as const)('%s', (_case, fetched, device, expected) => {
  const shown = layOverFetched(
    mapOf(kvz('a', 'fetched', fetched.version), kvz('b', 'fetched', 1)),
    mapOf(kvz('a', 'device', device.version)),
  );
  expect(shown.objects).toMatchObject([
    { id: 'a', status: expected },
    { id: 'b', status: 'fetched' },
  ]);
  // Both maps come with counts of zero, so these numbers prove that the counts are calculated from
  // the merged objects.
  expect(shown.counts).toEqual({ totalObjects: 2, geocodedObjects: 2, missingCoordinatesObjects: 0 });
});

function mapOf(...objects: MapObject[]): MapModel {
  const counts = { totalObjects: 0, geocodedObjects: 0, missingCoordinatesObjects: 0 };
  return { project: { id: 'p', name: 'Nord', locality: '', status: 'ACTIVE' }, counts, objects };
}

function kvz(id: string, status: string, version: number): MapObject {
  return {
    ...{ id, kind: 'Kvz', coordKind: 'Kvz', coordTargetId: id, label: id, number: id, address: '' },
    ...{ status, version, latitude: 52, longitude: 13, comments: [] },
  };
}
