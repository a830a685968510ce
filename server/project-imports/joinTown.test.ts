import { expect, test } from 'vitest';
import { joinTown } from './joinTown.ts';

test.each([
  ['Lindenweg 8', 'Lindenweg 8, Ort'],
  ['Lindenweg 8, 12345', 'Lindenweg 8, 12345 Ort'],
  ['Lindenweg 8, ort', 'Lindenweg 8, ort'],
  ['Lindenweg 8, 12345 Ort', 'Lindenweg 8, 12345 Ort'],
])('names the town of "%s" once', (street, address) => {
  expect(joinTown(street, 'Ort')).toBe(address);
});
