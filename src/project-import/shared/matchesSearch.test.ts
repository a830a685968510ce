import { expect, it } from 'vitest';
import { matchesSearch } from './matchesSearch.ts';

it.each([
  ['  ', [null, undefined], true],
  [' kvz 2', ['Lindenweg', 'KVz 201'], true],
  ['null', [null, undefined], false],
  ['20', [null, 201], true],
  ['hk-3', ['HK–3'], true],
  ['HK\u22123', ['HK-3'], true],
  ['HK 3', ['HK–3'], false],
  // Each value is searched by itself, so a match can't span two of them.
  ['weg 8', ['Lindenweg', 8], false],
])('finds "%s" in %j: %s', (search, values, isFound) => {
  expect(matchesSearch(search, ...values)).toBe(isFound);
});
