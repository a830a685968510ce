import { expect, it } from 'vitest';
import { matchesSearch } from './matchesSearch.ts';

it.each([
  ['  ', [null, undefined], true],
  [' kvz 2', ['Lindenweg', 'KVz 201'], true],
  ['null', [null, undefined], false],
  ['20', [null, 201], true],
  // Each value for itself: what two of them say together doesn't count.
  ['weg 8', ['Lindenweg', 8], false],
])('finds "%s" in %j: %s', (search, values, isFound) => {
  expect(matchesSearch(search, ...values)).toBe(isFound);
});
