/*
 * Checks where Back leads when there is no earlier page in the history. The first table covers
 * addresses decided by the path alone, the second those that also depend on the query. Many rows
 * guard the order of the patterns in parentRoute.ts, where the first match wins.
 */
import { expect, test } from 'vitest';
import { parentRoute } from './parentRoute.ts';

// '/projects/import' must reach its own rule before the general one for '/projects/…', which would
// return '/projects'. Likewise, '/network-planning/objects' skips its direct parent, and '/pops/Q'
// returns to the list at '/popEvs'.
test.each([
  ['/', '/home'],
  ['/home', '/home'],
  ['/login', '/home'],
  ['/settings/', '/home'],
  ['/projects', '/home'],
  ['/projects/P', '/projects'],
  ['/projects/new', '/projects'],
  ['/projects/import', '/home'],
  ['/projects/import/S', '/projects/import'],
  ['/projects/P/topology', '/projects/P'],
  ['/projects/P/module/aufmass', '/projects/P'],
  ['/projects/P/kvz/K', '/projects/P/kvz'],
  ['/projects/P/kvz/new', '/projects/P/kvz'],
  ['/projects/P/kvz/K/photos', '/projects/P/kvz/K'],
  ['/projects/P/kvz/K/allocate/M/C', '/projects/P/kvz/K'],
  ['/projects/P/muffen/M', '/projects/P/muffen'],
  ['/projects/P/muffen/M/works', '/projects/P/muffen/M'],
  ['/projects/P/pops/Q', '/projects/P/popEvs'],
  ['/projects/P/pops/Q/evs', '/projects/P/pops/Q'],
  ['/projects/P/pops/Q/evs/E', '/projects/P/pops/Q/evs'],
  ['/projects/P/schachts/X', '/projects/P/schachts'],
  ['/projects/P/documents/D', '/projects/P/documents'],
  ['/projects/P/network-planning', '/projects/P'],
  ['/projects/P/network-planning/muffen/M/plan', '/projects/P/network-planning'],
  ['/projects/P/network-planning/objects', '/projects/P'],
  ['/projects/P/network-planning/cables', '/projects/P/network-planning'],
  ['/projects/P/splice-planning/kvz', '/projects/P/network-planning/cables'],
  ['/projects/P/splice-planning/muffen/M', '/projects/P/splice-planning/muffen'],
  ['/admin/trash', '/admin'],
  ['/admin', '/home'],
])('%s leads back to %s', (path, parent) => {
  expect(parentRoute(path)).toBe(parent);
});

// The project ID is decoded from the query and encoded again, so 'a%20b' survives unchanged. An
// offline record goes back to its project only if both are given; 'screen' doesn't count as a
// record.
test.each([
  ['/materials', '?projectId=a%20b', '/projects/a%20b'],
  ['/materials', '', '/home'],
  ['/offline', '?project=P&object=O', '/offline?project=P'],
  ['/offline', '?project=P&screen=queue', '/home'],
  ['/offline', '?object=O', '/home'],
])('%s%s leads back to %s', (path, query, parent) => {
  expect(parentRoute(path, query)).toBe(parent);
});
