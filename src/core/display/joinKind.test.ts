import { expect, it } from 'vitest';
import { joinKind } from './joinKind.ts';

it.each([
  ['PoP', 'PoP Grund', 'PoP Grund'],
  ['KVz', 'KVZ 1', 'KVZ 1'],
  ['Schacht', 'Schacht', 'Schacht'],
  ['Muffe', 'M1', 'Muffe · M1'],
  ['Kabel', 'Kabelweg 4', 'Kabel · Kabelweg 4'],
  ['Муфта', 'Muffe M1', 'Муфта · Muffe M1'],
])('joinKind of %s and "%s" is "%s"', (kind, name, text) => {
  expect(joinKind(kind, name)).toBe(text);
});
