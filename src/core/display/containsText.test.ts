import { expect, it } from 'vitest';
import { containsText } from './containsText.ts';

it.each([
  ['', ['KVz 1'], true],
  ['kvz 305', ['KVz\u00a0305'], true],
  ['KVz\u00a0305', ['KVz 305'], true],
  ['gru\u0308ner weg', ['KVz 305', 'Grüner Weg 3'], true],
  ['Mühle', ['Alte Mu\u0308hle\u202f7'], true],
  ['Новый\u00a0Йод', ['ул. Новыи\u0306 Йод'], true],
  ['am ring', ['Am\r\nRing 3'], true],
  ['vk\u20117', ['VK-7\u200b'], true],
  // The texts of an entry are searched as one. Missing texts are skipped.
  ['305 grün', ['KVz 305', null, '', 'Grüner Weg'], true],
  // A space ends a word, also at the end of the entry.
  ['kvz 30 ', ['KVz 305'], false],
  ['kvz 305 ', ['KVz 305'], true],
  ['gruner', ['Grüner Weg'], false],
])('a search for %j in %j matches: %s', (search, parts, isFound) => {
  expect(containsText(parts, search)).toBe(isFound);
});
