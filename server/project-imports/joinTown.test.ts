import { expect, test } from 'vitest';
import { joinTown } from './joinTown.ts';

test.each<[street: string, address: string, city?: string]>([
  ['Lindenweg 8', 'Lindenweg 8, Ort'],
  ['Lindenweg 8, 12345', 'Lindenweg 8, 12345 Ort'],
  ['Lindenweg 8, ort', 'Lindenweg 8, ort'],
  ['Lindenweg 8, 12345 Ort', 'Lindenweg 8, 12345 Ort'],
  ['12345 Ort, Lindenweg 8', '12345 Ort, Lindenweg 8'],
  ['Lindenweg 8, 12345 Ort', 'Lindenweg 8, 12345 Ort', '12345 Ort'],
  ['Lindenweg 8, 12345', 'Lindenweg 8, 12345 Ort', '12345 Ort'],
])('names the town of "%s" once', (street, address, city = 'Ort') => {
  expect(joinTown(street, city)).toBe(address);
});
