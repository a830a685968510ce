import { expect, it } from 'vitest';
import { objectRoute } from './objectRoute.ts';

it.each([
  [{ kind: 'Project', id: 'p' }, '/projects/p'],
  [{ entityType: 'Kvz', entityId: 'k' }, '/projects/p/kvz/k'],
  [{ kind: 'Schacht', id: 's' }, '/projects/p/schachts/s'],
  [{ kind: 'Muffe', id: 'm' }, '/projects/p/muffen/m'],
  [{ kind: 'Pop', id: 'o' }, '/projects/p/pops/o'],
  [{ kind: 'Evs', id: 'e', popId: 'o' }, '/projects/p/pops/o/evs/e'],
  [{ kind: 'CableConnection', id: 'c' }, '/projects/p/cables/c'],
  [{ kind: 'MicroductBundle', id: 'b' }, '/projects/p/bundles/b'],
  [{ kind: 'Microduct', id: 'd', bundleId: 'b' }, '/projects/p/bundles/b'],
  [{ kind: 'SplicePlan', id: 'n', popId: 'o', muffeId: null }, '/projects/p/pops/o?tab=plan&plan=n'],
  [{ kind: 'SplicePlan', id: 'n', popId: null, muffeId: 'm' }, '/projects/p/muffen/m?tab=splice&plan=n'],
  [{ kind: 'SplicePlan', id: 'n' }, '/projects/p'],
  [{ kind: 'SpliceReserve', id: 'r' }, '/projects/p'],
  [{ kind: 'ImportEntry', id: 'e', documentId: 'd' }, '/projects/p/documents/d'],
])('the page of %j is %s', (reference, route) => {
  expect(objectRoute('p', reference)).toBe(route);
});
