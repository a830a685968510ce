import { expect } from '../road.ts';
import type { OnlineWrite } from './OnlineWrite.ts';

export const objectWrites: readonly OnlineWrite[] = [
  {
    name: 'a new cabinet',
    changed: 'project',
    login: 'office',
    address: './kvz/new',
    request: /^POST .*\/kvz$/,
    async prepare(page, word) {
      await page.getByLabel('KVz-Nummer').fill(word);
      await page.getByLabel('Adresse').fill(`Neuweg ${word}`);
    },
    press: (page) => page.getByRole('button', { name: 'Speichern' }).click(),
    expectStored: (page, word) =>
      expect(page.getByRole('heading', { level: 1, name: new RegExp(`Neuweg ${word}`) })).toBeVisible(),
    expectKept: (page, word) => expect(page.getByLabel('Adresse')).toHaveValue(`Neuweg ${word}`),
  },
];
