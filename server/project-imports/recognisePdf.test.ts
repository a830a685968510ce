/*
 * Checks for each sample PDF on disk that its exact bytes are recognised by their hash, and that
 * reading it as a document still yields objects of the listed types.
 */
import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { readObjects } from '../documents/readObjects.ts';
import { readPdf } from '../documents/readPdf.ts';
import { hashFile } from './hashFile.ts';
import { recognisePdf } from './recognisePdf.ts';

it.each([
  ['Faserkonzept-Erlenhof.pdf', 'concept'],
  ['Entwurf-Ahornhof.pdf', 'draft'],
])('recognises the sample plan %s, and no other file', async (name, sample) => {
  const plan = readFileSync(`samples/${name}`);
  expect(recognisePdf(hashFile(plan))).toMatchObject({ sample });
  // Leaving out the first byte gives another hash, so even a nearly identical file must yield
  // undefined.
  expect(recognisePdf(hashFile(plan.subarray(1)))).toBeUndefined();
  // Visitors also try the samples as documents of a project.
  const kinds = readObjects({ pages: await readPdf(plan) }).map(({ objectType }) => objectType);
  expect(kinds).toEqual(expect.arrayContaining(['Pop', 'Schacht', 'Muffe', 'Kvz', 'CableConnection']));
});
