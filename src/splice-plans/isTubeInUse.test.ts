import { expect, it } from 'vitest';
import { isTubeInUse } from './isTubeInUse.ts';

it.each([
  ['in reserve', { reserves: [{ tubeId: 'tube' }] }, []],
  ['spliced at a closure', { reserves: [] }, [{ source: { id: 'other' }, target: { id: 'tube' } }]],
  ['spliced at a POP', { reserves: [] }, [{ sourceTubeId: 'tube' }]],
])('counts a tube as in use if it is %s', (_state, context, assignments) => {
  expect(isTubeInUse(context, assignments, 'tube')).toBe(true);
  expect(isTubeInUse(context, assignments, 'free')).toBe(false);
});
