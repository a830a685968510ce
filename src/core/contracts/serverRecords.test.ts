import { describe, expect, it } from 'vitest';
import { CableConnection } from './cables.ts';
import { pageOf, Version } from './fields.ts';
import { isOfflinePackage } from './isOfflinePackage.ts';
import { Pop } from './pops.ts';
import { SpliceProgress } from './splicePlans.ts';

const id = '6f9619ff-8b86-4011-b42d-00c04fc964ff';

describe('contracts of server records', () => {
  it('drop unknown fields and add default values', () => {
    const cable = {
      id,
      projectId: id,
      version: 1,
      lineIdentifier: 'L1',
      legacyLabel: false,
      rezizCount: null,
      fibersPerTube: null,
      tubeCount: null,
      origin: 'POP',
      cableDesignation: null,
      cableNote: null,
      calculatedLength: null,
      ends: [],
      hasCompletedWork: false,
      kvzId: id,
    };
    expect(CableConnection.parse({ ...cable, secret: 1 })).toEqual({ ...cable, popId: null, popSide: 'B' });
    const pop = {
      id,
      projectId: id,
      designation: 'P1',
      address: null,
      note: null,
      version: 1,
      activeSplicePlanId: null,
    };
    expect(Pop.parse(pop).physicalType).toBe('POP');
  });

  it('distinguish a missing carrySource from null', () => {
    const progress = { completed: true, version: 1, completedAt: null, updatedAt: '', updatedBy: null };
    expect(SpliceProgress.parse(progress)).toEqual({ ...progress, completionSource: 'WORKER' });
    expect(SpliceProgress.parse({ ...progress, carrySource: null })).toHaveProperty('carrySource', null);
  });

  it('refuse a page with one malformed row', () => {
    const page = { total: 2, page: 1, pageSize: 25 };
    expect(pageOf(Version).safeParse({ ...page, items: [0, 1] }).success).toBe(true);
    expect(pageOf(Version).safeParse({ ...page, items: [0, -1] }).success).toBe(false);
  });
});

describe('isOfflinePackage', () => {
  const offlinePackage = {
    schemaVersion: 1,
    user: { id },
    project: { id, name: 'Nord' },
    objects: [{ id, kind: 'Kvz', label: 7 }],
    snapshots: [{ id, data: { checklist: [] } }],
    cables: [{ id }],
    comments: [],
    progress: { percent: null },
    issuedAt: '2024-05-01T12:00:00.000Z',
    expiresAt: '2024-05-08T12:00:00.000Z',
    objectCount: 1,
    bytes: 500,
  };

  it('accepts a package with a malformed label, and one with numbers sent as text', () => {
    expect(isOfflinePackage(offlinePackage)).toBe(true);
    expect(isOfflinePackage({ ...offlinePackage, schemaVersion: '1', objectCount: '1' })).toBe(true);
  });

  it.each([
    ['an empty answer', {}],
    ['a package in a later format', { ...offlinePackage, schemaVersion: 2 }],
    ['a package with an object without an id', { ...offlinePackage, objects: [{}] }],
    ['a package with a snapshot without an id', { ...offlinePackage, snapshots: [{ data: {} }] }],
    ['a package with a malformed time of issue', { ...offlinePackage, issuedAt: 'today' }],
  ])('refuses %s', (_name, answer) => {
    expect(isOfflinePackage(answer)).toBe(false);
  });
});
