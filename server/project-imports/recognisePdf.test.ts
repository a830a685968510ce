import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { hashFile } from './hashFile.ts';
import { recognisePdf } from './recognisePdf.ts';

it('knows the sample plan as it lies ready for trying, and no other file', () => {
  const plan = readFileSync('samples/Faserkonzept-Erlenhof.pdf');
  expect(recognisePdf(hashFile(plan))).toMatchObject({ kind: 'PDF', sample: 'concept' });
  expect(recognisePdf(hashFile(plan.subarray(1)))).toBeUndefined();
});
