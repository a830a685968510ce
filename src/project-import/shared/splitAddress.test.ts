import { expect, it } from 'vitest';
import { joinAddress } from './joinAddress.ts';
import { splitAddress } from './splitAddress.ts';

it.each([
  ['Lindenweg 7/2, 12345 Ort', 'Lindenweg', '7/2', '12345'],
  ['Am Markt 12a', 'Am Markt', '12a', ''],
  [' Am Markt ', 'Am Markt', '', ''],
  ['Straße des 17. Juni  135-137b ,1060', 'Straße des 17. Juni', '135-137b', '1060'],
  ['Am Markt 12 a', 'Am Markt', '12 a', ''],
  // Neither six digits nor a town count as a postal code.
  ['Hof 3, 123456', 'Hof', '3', ''],
  ['Hof 3, Musterstadt, 12345', 'Hof', '3', ''],
  ['', '', '', ''],
])('splits the address "%s" into its fields', (address, street, houseNumber, postalCode) => {
  expect(splitAddress(address)).toEqual({ street, houseNumber, postalCode });
});

it.each([
  ['Lindenweg 7/2, 12345', ' Lindenweg', '7/2 ', ' 12345'],
  ['Lindenweg', 'Lindenweg', ' ', ''],
  ['12345', '', '', '12345'],
  ['', '', '', ''],
])('joins fields to the address "%s"', (address, street, houseNumber, postalCode) => {
  expect(joinAddress(street, houseNumber, postalCode)).toBe(address);
});
