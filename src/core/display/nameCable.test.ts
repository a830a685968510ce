import { expect, it } from 'vitest';
import { type KnownCable, twinNumber } from './cableTwins.ts';
import { nameCable } from './nameCable.ts';

const idOf = (name: string) => `cccccccc-0000-4000-8000-0000000000${name}`;

/** As a planning list has it, from one closure to another point. */
function lay(id: string, fields: Partial<KnownCable> = {}, to = 'k1'): KnownCable {
  const ends = [
    { side: 'A', endpoint: { id: 'm1' } },
    { side: 'B', endpoint: { id: to } },
  ];
  return { id: idOf(id), cableDesignation: null, lineIdentifier: idOf(`f${id}`), ends, ...fields };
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
  ['look alike', [lay('1'), lay('2')], ['Kabel Nr. 1', 'Kabel Nr. 2']],
  ['lead to other points', [lay('1'), lay('2', {}, 'k2')], ['Physisches Kabel', 'Physisches Kabel']],
  [
    'have colours of their own',
    [lay('1', { cableColor: 'RED' }), lay('2', { cableColor: 'BLUE' })],
    ['Physisches Kabel · Rot', 'Physisches Kabel · Blau'],
  ],
  [
    'share a name, and two of them a colour',
    [
      lay('1', { cableDesignation: 'VK 1', cableColor: 'RED' }),
      lay('2', { cableDesignation: 'VK 1', cableColor: 'RED' }),
      lay('3', { cableDesignation: 'VK 1', cableColor: 'BLUE' }),
    ],
    ['VK 1 · Kabel Nr. 1', 'VK 1 · Kabel Nr. 2', 'VK 1 · Blau'],
  ],
  [
    'have got a name since: the others keep their numbers',
    [lay('1', { cableDesignation: 'VK 1' }), lay('2'), lay('3')],
    ['VK 1', 'Kabel Nr. 2', 'Kabel Nr. 3'],
  ],
])('cables that %s are called alike at the office and on the device', (_case, cables, names) => {
  const packed = cables.map(pack).reverse();
  expect(cables.map((cable) => nameCable(cable, cables))).toEqual(names);
  expect(packed.map((cable) => nameCable(cable, packed)).reverse()).toEqual(names);
});

it('numbers a cable also where its own record is a newer one than the list', () => {
  const cables = [lay('1'), lay('2')];
  expect(twinNumber(lay('2'), cables)).toBe(2);
});

it('calls a cable that nobody has named by where it lies', () => {
  const endpoints = [
    { id: 'm1', label: 'S1 · M1' },
    { id: 'k1', label: 'KVz 3' },
  ];
  const cable = { id: idOf('1'), label: idOf('f1'), ends: [], endpoints };
  expect(nameCable(cable, [cable])).toBe('Physisches Kabel · S1 · M1 – KVz 3');
});
