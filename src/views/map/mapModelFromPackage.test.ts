/*
 * Builds a map from one stored package and compares it with the expected project, counts, objects
 * and comments. The package holds an object of each kind and a second cabinet with half a position
 * and no snapshot, so the fallbacks between object, snapshot and default values are covered.
 */
import { expect, test } from 'vitest';
import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import { mapModelFromPackage } from './mapModelFromPackage.ts';

const progress = { percent: 10 };
/**
 * The first cabinet has its own position 0/0 and another one, 1/1, in its snapshot. Zero must win,
 * which fails if a fallback treats it as missing.
 */
const stored: OfflinePackage = {
  schemaVersion: 1,
  user: { id: 'u' },
  project: { id: 'p', name: 'Nord' },
  objects: [
    { id: 'pop', kind: 'Pop', label: 'PoP 1', status: 'ACTIVE', progress, installationComplete: true },
    { id: 'muffe', kind: 'Muffe', label: 'S1 · M1 · links', status: 'ACTIVE', progress },
    { id: 'kvz', kind: 'Kvz', label: '12A07', status: 'ACTIVE', progress, latitude: 0, longitude: 0 },
    { id: 'half', kind: 'Kvz', label: '12A08', status: 'ACTIVE', progress, latitude: 52 },
  ],
  snapshots: [
    { id: 'pop', data: { latitude: 52.1, longitude: 13.1, physicalType: 'MFG', version: 3 } },
    {
      id: 'muffe',
      data: {
        schacht: { id: 's', number: 'S1', address: 'Ring 1', latitude: 52.2, longitude: 13.2, version: 7 },
      },
    },
    {
      id: 'kvz',
      data: { status: 'IN_PROGRESS', latitude: 1, longitude: 1, version: 5, plannedCassettes: 12 },
    },
  ],
  cables: [],
  comments: ['1', '3', '3 too', '4', '2'].map((day) => ({
    id: day,
    objectId: 'kvz',
    author: { name: 'Anna' },
    createdAt: `2026-05-0${day[0]}T08:00:00Z`,
    text: `Tag ${day}`,
  })),
  activity: [],
  progress,
  issuedAt: '2026-05-04T08:00:00Z',
  expiresAt: '2026-05-11T08:00:00Z',
  objectCount: 4,
  assignmentCount: 0,
  bytes: 1,
};

test('creates a map like the server’s from a stored package', () => {
  const { project, counts, objects } = mapModelFromPackage(stored);

  expect(project).toEqual({ id: 'p', name: 'Nord', locality: '', status: 'ACTIVE' });
  // The cabinet at 0/0 counts as placed. The one with only a latitude doesn't.
  expect(counts).toEqual({ totalObjects: 4, geocodedObjects: 3, missingCoordinatesObjects: 1 });
  // The PoP is `COMPLETED` because of its installation flag, although its status says `ACTIVE`.
  // The closure gets position and version 7 from its manhole.
  expect(objects).toMatchObject([
    { latitude: 52.1, physicalType: 'MFG', status: 'COMPLETED', version: 3 },
    {
      coordKind: 'Schacht',
      coordTargetId: 's',
      label: 'S1 · M1 · links',
      address: 'Ring 1',
      latitude: 52.2,
      version: 7,
    },
    { latitude: 0, longitude: 0, status: 'IN_PROGRESS', plannedCassettes: 12, version: 5 },
    { latitude: 52, longitude: null, version: 0 },
  ]);
  // Comments 3 and `3 too` have the same time and keep their order from the package. Days 2 and 1
  // fall outside the limit of three.
  expect(objects[2]?.comments.map(({ text }) => text)).toEqual(['Tag 4', 'Tag 3', 'Tag 3 too']);
});
