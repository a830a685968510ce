import { expect, it } from 'vitest';
import type { KnownCable } from './cableTwins.ts';
import { markCable, nameCableText } from './markCable.ts';
import { nameCable, nameCableBesideEnds } from './nameCable.ts';

const lineOf = (start: string) => `${start.padEnd(8, '0')}-0000-4000-8000-000000000000`;

/** As a planning list has it, from one closure to another point. Its line begins with `start`, its own id ends with it. */
function lay(start: string, fields: Partial<KnownCable> = {}, to = 'k1'): KnownCable {
  const ends = [
    { side: 'A', endpoint: { id: 'm1' } },
    { side: 'B', endpoint: { id: to } },
  ];
  const id = `${start.padEnd(8, 'c')}-0000-4000-8000-000000000000`;
  return { id, cableDesignation: null, lineIdentifier: lineOf(start), ends, ...fields };
}

/** The same cable in a package, recorded from its other end. */
function pack({ id, cableDesignation, lineIdentifier, cableColor, ends }: KnownCable): KnownCable {
  return {
    id,
    label: cableDesignation ?? lineIdentifier,
    cableColor,
    ends: ends.map(({ side }) => ({ side })),
    endpoints: ends.map(({ endpoint }) => endpoint ?? null).reverse(),
    muffeAId: 'm1',
  };
}

it.each([
  ['look alike', [lay('7f39'), lay('a1c2')], ['Kabel 7f39', 'Kabel a1c2']],
  [
    'get a third beside them',
    [lay('7f39'), lay('0001'), lay('a1c2')],
    ['Kabel 7f39', 'Kabel 0001', 'Kabel a1c2'],
  ],
  ['have lost their twin', [lay('7f39')], ['Kabel 7f39']],
  ['begin alike', [lay('7f39a1'), lay('7F39a2')], ['Kabel 7f39a1', 'Kabel 7f39a2']],
  [
    'begin like one that leads elsewhere',
    [lay('7f39a1'), lay('7f39a2', {}, 'k2')],
    ['Kabel 7f39', 'Kabel 7f39'],
  ],
  [
    'have colours of their own',
    [lay('7f39', { cableColor: 'RED' }), lay('a1c2', { cableColor: 'BLUE' })],
    ['Kabel 7f39 · Rot', 'Kabel a1c2 · Blau'],
  ],
  [
    'share a name, and two of them a colour',
    [
      lay('7f39', { cableDesignation: 'VK 1', cableColor: 'RED' }),
      lay('a1c2', { cableDesignation: 'VK 1', cableColor: 'RED' }),
      lay('5555', { cableDesignation: 'VK 1', cableColor: 'BLUE' }),
    ],
    ['VK 1 · Kabel 7f39', 'VK 1 · Kabel a1c2', 'VK 1 · Blau'],
  ],
  [
    'have got a name since: the other keeps its mark',
    [lay('7f39', { cableDesignation: 'VK 1' }), lay('a1c2')],
    ['VK 1', 'Kabel a1c2'],
  ],
])('cables that %s are called alike at the office and on the device', (_case, cables, names) => {
  const packed = cables.map(pack).reverse();
  expect(cables.map((cable) => nameCable(cable, cables))).toEqual(names);
  expect(packed.map((cable) => nameCable(cable, packed)).reverse()).toEqual(names);
});

it('marks a cable also where its own record is a newer one than the list', () => {
  const cables = [lay('7f39a1'), lay('7f39a2')];
  expect(nameCableBesideEnds(lay('7f39a2'), cables)).toBe('Kabel 7f39a2');
});

it('calls a cable that nobody has named by where it lies, too', () => {
  const endpoints = [
    { id: 'm1', label: 'S1 · M1' },
    { id: 'k1', label: 'KVz 3' },
  ];
  const cable = { id: lineOf('1111'), label: lineOf('7f39'), ends: [], endpoints };
  expect(nameCable(cable, [cable])).toBe('Kabel 7f39 · S1 · M1 – KVz 3');
});

it.each([
  ['VK 1', 'VK 1'],
  [lineOf('7f39'), 'Kabel 7f39'],
  [`${lineOf('7f39')} · KVz 3`, 'Kabel 7f39 · KVz 3'],
  [null, 'Physisches Kabel'],
])('reads the same from a text of the server: %s', (text, name) => {
  expect(nameCableText(text)).toBe(name);
});

it('gives one cable its mark though a list names it twice', () => {
  expect(markCable(lineOf('7f39'), [lineOf('7f39')])).toContain('Kabel 7f39');
});
