import { expect, it } from 'vitest';
import { hideSecrets } from './hideSecrets.ts';

it.each([
  [{ passwordHash: 'x', token: 'y', name: 'z' }, { name: 'z' }],
  [
    { after: { accessToken: 'x', note: null, rows: [{ SECRET: 1, count: 2 }] } },
    { after: { note: null, rows: [{ count: 2 }] } },
  ],
  [{ clientSecrets: { name: 'x' }, hashes: ['x'] }, {}],
  ['token', 'token'],
  [null, null],
  [0, 0],
])('without secrets, %o becomes %o', (value, shown) => {
  expect(hideSecrets(value)).toEqual(shown);
});
