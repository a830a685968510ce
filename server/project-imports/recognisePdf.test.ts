import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { hashFile } from './hashFile.ts';
import { recognisePdf } from './recognisePdf.ts';

it.each([
  ['Faserkonzept-Erlenhof.pdf', 'concept'],
  ['Entwurf-Ahornhof.pdf', 'draft'],
])('recognises the sample plan %s, and no other file', (name, sample) => {
  const plan = readFileSync(`samples/${name}`);
  expect(recognisePdf(hashFile(plan))).toMatchObject({ sample });
  expect(recognisePdf(hashFile(plan.subarray(1)))).toBeUndefined();
});
