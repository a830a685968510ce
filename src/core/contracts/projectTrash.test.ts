import { expect, it } from 'vitest';
import { isNameTyped } from './projectTrash.ts';

it.each([
  ['Aue Süd', 'Aue\u00a0Su\u0308d', true],
  ['Los 1-2', 'Los 1\u20112\u200b', true],
  ['Aue Süd', 'Aue\nSüd\n', true],
  ['Aue Süd', 'Aue  Süd', false],
  ['Aue Süd ', 'Aue Süd', false],
  ['aue Süd', 'Aue Süd', false],
])('accepts %j as the name of the project %j: %s', (typed, name, isTyped) => {
  expect(isNameTyped(typed, name)).toBe(isTyped);
});
