import { expect, test } from 'vitest';
import type { EndpointType } from '../contracts/enumerations.ts';
import { nameTube } from './nameTube.ts';

const kvzId = 'aaaaaaaa-0000-4000-8000-000000000001';
const popId = 'bbbbbbbb-0000-4000-8000-000000000001';
const ends = (...types: EndpointType[]) => ({
  ends: types.map((type) => ({ side: 'A', endpoint: { type } })),
});

test.each([
  ['from a closure to a cabinet', ends('MUFFE', 'KVZ'), 'Bd 3'],
  ['from a POP straight to a cabinet', ends('POP', 'KVZ'), 'HK-Bd 3'],
  ['from cabinet to cabinet', ends('KVZ', 'KVZ'), 'Bd 3'],
  ['from a POP to a closure', ends('POP', 'MUFFE'), 'HK-Bd 3'],
  ['from closure to closure', ends('MUFFE', 'MUFFE'), 'HK-Bd 3'],
  ['of a package, to a cabinet', { kvzId, ends: [{ side: 'A' }] }, 'Bd 3'],
  ['of a package, from a POP to a cabinet', { kvzId, popId, ends: [{ side: 'A' }] }, 'HK-Bd 3'],
  ['of a package, to no cabinet', { ends: [{ side: 'A' }] }, 'HK-Bd 3'],
  ['of a task, to a cabinet', { kvzId }, 'Bd 3'],
  ['of a task, to no cabinet', { kvzId: null }, 'HK-Bd 3'],
])('the tubes of a cable %s have the same name on both sides of a splice', (_, cable, name) => {
  for (const side of [undefined, 'source', 'target'] as const) expect(nameTube(3, cable, side)).toBe(name);
});

test('a tube of an unknown cable is named by its side of the splice, or else by both names', () => {
  for (const cable of [undefined, {}]) {
    expect(nameTube(3, cable, 'source')).toBe('HK-Bd 3');
    expect(nameTube(3, cable, 'target')).toBe('Bd 3');
    expect(nameTube(3, cable)).toBe('Bd / HK-Bd 3');
  }
});
