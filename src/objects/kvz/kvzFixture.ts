import type { KvzDetail } from '../../core/contracts/kvz.ts';

/** A cabinet for tests. */
export const kvzFixture: KvzDetail = {
  id: 'bbbbbbbb-0000-4000-8000-000000000001',
  projectId: 'aaaaaaaa-0000-4000-8000-000000000001',
  number: '12A07',
  address: 'Lindenallee 14',
  latitude: null,
  longitude: null,
  plannedCassettes: 8,
  installedCassettes: 2,
  cableLength: null,
  cableLabelInstalled: false,
  status: 'IN_PROGRESS',
  workCompleted: false,
  workProgress: 40,
  hasOpenIssues: false,
  version: 3,
  cassetteVersion: 5,
  lengthVersion: 7,
  labelVersion: 9,
  createdAt: '2026-03-01T08:00:00.000Z',
  updatedAt: '2026-03-01T08:00:00.000Z',
  checklist: [],
  issues: [],
};
