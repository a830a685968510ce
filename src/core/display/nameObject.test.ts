import { expect, it } from 'vitest';
import { nameObject } from './nameObject.ts';

const id = '3f1c9a52-0000-4000-8000-1234567890ab';

it.each([
  [{ label: 'M1', address: 'Ring 3', kind: 'Muffe' }, 'M1'],
  [{ label: id, address: 'Ring 3', kind: 'Muffe' }, 'Ring 3'],
  [{ label: `INTERNAL-${id}`, address: id, kind: 'Muffe' }, 'Muffe'],
])('the object %o is called %j', (object, name) => {
  expect(nameObject(object)).toBe(name);
});
