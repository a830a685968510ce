/*
 * Checks that an address names its town once, whether the town is missing, already there or split
 * off by a line break.
 */
import { expect, test } from 'vitest';
import { joinLines } from './joinLines.ts';
import { joinTown } from './joinTown.ts';

// Without a third value the town is "Ort". If only the town has the postal code, it replaces the
// part that names it, as in "Lindenweg 8, Ort" with "12345 Ort".
test.each<[street: string, address: string, city?: string]>([
  ['Lindenweg 8', 'Lindenweg 8, Ort'],
  ['Lindenweg 8, 12345', 'Lindenweg 8, 12345 Ort'],
  ['Lindenweg 8, ort', 'Lindenweg 8, ort'],
  ['Lindenweg 8, 12345 Ort', 'Lindenweg 8, 12345 Ort'],
  ['12345 Ort, Lindenweg 8', '12345 Ort, Lindenweg 8'],
  ['Lindenweg 8, 12345 Ort', 'Lindenweg 8, 12345 Ort', '12345 Ort'],
  ['Lindenweg 8, 12345', 'Lindenweg 8, 12345 Ort', '12345 Ort'],
  ['Lindenweg 8, Ort', 'Lindenweg 8, 12345 Ort', '12345 Ort'],
  ['Lindenweg 8', 'Lindenweg 8, 12345', '12345'],
  ['Lindenweg 8 12345 Ort', 'Lindenweg 8 12345 Ort'],
  ['Lindenweg 8, Bad-Ort', 'Lindenweg 8, Bad-Ort', 'Bad–Ort'],
])('names the town only once for the address "%s"', (street, address, city = 'Ort') => {
  expect(joinTown(street, city)).toBe(address);
});

test.each([
  ['Lindenweg 8\nOrt', 'Lindenweg 8, Ort'],
  ['Lindenweg 8,\n 12345 Ort\n', 'Lindenweg 8, 12345 Ort'],
  ['Ort\nLindenweg\n8', 'Ort, Lindenweg 8'],
  ['Straße des\n17. Juni 5', 'Straße des 17. Juni 5, Ort'],
])('doesn’t repeat the town if the address has line breaks: %j', (street, address) => {
  // The lines are joined first because `joinTown` returns an address that names the town
  // unchanged, line breaks included.
  expect(joinTown(joinLines(street, 'Ort'), 'Ort')).toBe(address);
});
