import { expect, it } from 'vitest';
import { deepFreeze } from './deepFreeze.ts';
import { writeJson } from './writeJson.ts';

const read = (value: object) => new TextDecoder().decode(writeJson(value));

it.each([
  {},
  { name: 'Mühlenweg „4“', left: undefined, none: null, count: 1.5 },
  { lists: [[], [undefined, null, 'Ж', { a: [1] }]], empty: [], first: undefined, last: [{ b: undefined }] },
])('writes what JSON.stringify writes', (value) => {
  expect(read(value)).toBe(JSON.stringify(value));
});

it('writes the current state of unfrozen entries beside cached ones', () => {
  const fixed = deepFreeze({ id: 'a', parts: [{ done: false }] });
  const open = { id: 'b', done: false };
  read({ entries: [fixed, open] });
  open.done = true;
  const changed = { entries: [{ ...fixed, parts: [] }, fixed, open] };
  expect(read(changed)).toBe(JSON.stringify(changed));
});
