import { expect, it } from 'vitest';
import { buildMapLink } from './mapLink.ts';

it.each([
  [
    'route',
    { address: 'Am Ring 3', latitude: 52.5, longitude: 13.4 },
    '/maps/dir/?api=1&destination=52.5%2C13.4',
  ],
  ['search', { address: 'Am Ring 3', latitude: 0, longitude: 0 }, '/maps/search/?api=1&query=0%2C0'],
  [
    'route',
    { address: 'Am Ring 3&x', latitude: 52.5, longitude: null },
    '/maps/dir/?api=1&destination=Am+Ring+3%26x',
  ],
] as const)('builds a %s link to %o', (mode, place, expected) => {
  expect(new URL(buildMapLink(mode, place)).href).toContain(expected);
});
