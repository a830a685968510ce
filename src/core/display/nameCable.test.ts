import { expect, it } from 'vitest';
import type { KnownCable } from './cableTwins.ts';
import { formatCableMark, isMarkOf } from './formatCableMark.ts';
import { nameCable, nameCableBesideEnds } from './nameCable.ts';
import { nameCableText } from './nameCableText.ts';
import { nameLoggedRecord } from './nameListedRecord.ts';
import { nameMentionedCableBesideEnds } from './nameMentionedCable.ts';

const idOf = (start: string) => `${start.padEnd(8, '0')}-0000-4000-8000-000000000000`;

/**
 * A cable as in a planning list, from one closure to another point. Its id begins with `start`, its random line
 * identifier doesn't.
 */
function lay(start: string, cableDesignation: string | null = null, to = 'k1'): KnownCable {
  const ends = [
    { side: 'A', endpoint: { id: 'm1' } },
    { side: 'B', endpoint: { id: to } },
  ];
  return { id: idOf(start), cableDesignation, lineIdentifier: lineOf(start), ends };
}

const lineOf = (start: string) => `eeee${start.padEnd(8, 'e').slice(0, 4)}-0000-4000-8000-${'0'.repeat(12)}`;

/** The same cable as in a package, recorded from its other end. */
function pack({ id, cableDesignation, lineIdentifier, ends }: KnownCable): KnownCable {
  return {
    id,
    label: cableDesignation ?? lineIdentifier,
    ends: ends.map(({ side }) => ({ side })),
    endpoints: ends.map(({ endpoint }) => endpoint ?? null).reverse(),
    muffeAId: 'm1',
  };
}

it.each([
  ['two cables without names', [lay('7f39'), lay('a1c2')], ['Kabel 7f39', 'Kabel a1c2']],
  [
    'two cables, one of them with a name',
    [lay('7f39', 'VK 1'), lay('a1c2')],
    ['VK 1 · Kabel 7f39', 'Kabel a1c2'],
  ],
  [
    'two cables with the same name',
    [lay('7f39', 'VK 1'), lay('a1c2', 'VK 1')],
    ['VK 1 · Kabel 7f39', 'VK 1 · Kabel a1c2'],
  ],
  [
    'two cables with different names',
    [lay('7f39', 'VK 1'), lay('a1c2', 'VK 2')],
    ['VK 1 · Kabel 7f39', 'VK 2 · Kabel a1c2'],
  ],
  [
    'three cables between the same points',
    [lay('7f39', 'VK 1'), lay('0001'), lay('a1c2')],
    ['VK 1 · Kabel 7f39', 'Kabel 0001', 'Kabel a1c2'],
  ],
  ['a single cable without a name', [lay('7f39')], ['Kabel 7f39']],
  [
    'cables with the same name between different points',
    [lay('7f39', 'VK 1'), lay('a1c2', 'VK 1', 'k2')],
    ['VK 1', 'VK 1'],
  ],
  ['cables whose ids begin alike', [lay('7f39a1'), lay('7F39a2')], ['Kabel 7f39a1', 'Kabel 7f39a2']],
  [
    'cables whose ids begin alike, between different points',
    [lay('7f39a1'), lay('7f39a2', null, 'k2')],
    ['Kabel 7f39', 'Kabel 7f39'],
  ],
])('the office and the device show the same names for %s', (_case, cables, names) => {
  const packed = cables.map(pack).reverse();
  expect(cables.map((cable) => nameCable(cable, cables))).toEqual(names);
  expect(packed.map((cable) => nameCable(cable, packed)).reverse()).toEqual(names);
});

it('finds the twins of a cable whose record is newer than the list', () => {
  const cables = [lay('7f39a1'), lay('7f39a2')];
  expect(nameCableBesideEnds(lay('7f39a2'), cables)).toBe('Kabel 7f39a2');
});

it('names a cable without a name by its mark and by the points that it connects', () => {
  const endpoints = [
    { id: 'm1', label: 'S1 · M1' },
    { id: 'k1', label: 'KVz 3' },
  ];
  const cable = { id: idOf('7f39'), label: lineOf('7f39'), ends: [], endpoints };
  expect(nameCable(cable, [cable])).toBe('Kabel 7f39 · S1 · M1 – KVz 3');
});

const known = [lay('7f39', 'VK 1'), lay('a1c2', 'VK 1'), lay('5555', 'VK 2'), lay('b0b0')];
const [twin, , apart, nameless] = known;
const stranger = idOf('cafe');

it.each([
  ['by its id', { id: twin?.id, label: 'VK 1' }, 'VK 1 · Kabel 7f39'],
  [
    'by its line identifier',
    { cableDesignation: 'VK 1', lineIdentifier: twin?.lineIdentifier },
    'VK 1 · Kabel 7f39',
  ],
  ['by a line identifier in place of a name', { label: nameless?.lineIdentifier }, 'Kabel b0b0'],
  ['by a name that no other cable has', { label: apart?.cableDesignation }, 'VK 2 · Kabel 5555'],
  ['by a name that several cables have', { label: 'VK 1' }, 'VK 1'],
  ['by its id and its former name', { id: apart?.id, label: 'VK 2 alt' }, 'VK 2 · Kabel 5555'],
  ['by an unknown id', { id: stranger, label: lineOf('cafe') }, 'Kabel cafe'],
  [
    'by an unknown id and the line of its replacement',
    { id: stranger, label: nameless?.lineIdentifier },
    'Kabel cafe',
  ],
  ['by an unknown line identifier', { label: lineOf('cafe') }, 'Physisches Kabel'],
  ['by nothing', { label: null }, 'Physisches Kabel'],
])('names a cable that a record refers to %s', (_how, mention, name) => {
  expect(nameMentionedCableBesideEnds(mention, known)).toBe(name);
  if (!('lineIdentifier' in mention)) {
    expect(nameMentionedCableBesideEnds(mention, known.map(pack))).toBe(name);
  }
});

it.each([
  [`${nameless?.lineIdentifier} · KVz 3`, undefined, 'Kabel b0b0 · KVz 3'],
  ['VK 1 · KVz 3', twin?.id, 'VK 1 · Kabel 7f39 · KVz 3'],
  [
    `VK 2 · HK-Bd 1 → ${nameless?.lineIdentifier} · Bd 2`,
    undefined,
    'VK 2 · Kabel 5555 · HK-Bd 1 → Kabel b0b0 · Bd 2',
  ],
  [`${lineOf('cafe')} · KVz 3`, undefined, 'Physisches Kabel · KVz 3'],
  [`INTERNAL-${stranger} · Nordweg 1`, undefined, 'Nordweg 1'],
])('nameCableText replaces the cables in the text "%s"', (text, id, name) => {
  expect(nameCableText(text, known, id)).toBe(name);
});

it.each([
  ['the cable', apart, 'VK 2 · KVz 3', 'VK 2 · Kabel 5555 · KVz 3'],
  ['the cable without a name', nameless, `${nameless?.lineIdentifier} · KVz 3`, 'Kabel b0b0 · KVz 3'],
  ['the cable that it replaced', apart, 'VK 2 alt · KVz 3', 'VK 2 alt · KVz 3'],
  ['the cable without a name that it replaced', apart, `${apart?.lineIdentifier} · KVz 3`, 'KVz 3'],
])('names %s in a log entry with its id', (_which, cable, label, name) => {
  const record = { kind: 'CableConnection', id: cable?.id ?? '', label };
  expect(nameLoggedRecord(record, 'Kabel', known)).toBe(name);
  expect(nameLoggedRecord(record, 'Kabel', known.map(pack))).toBe(name);
});

it('formatCableMark also returns a mark if the other ids contain the cable’s own', () => {
  expect(formatCableMark(idOf('7f39'), [idOf('7f39')])).toContain('Kabel 7f39');
});

it.each([
  ['7f39', true],
  [' Kabel 7F39 ', true],
  ['кабель 7f39', true],
  ['7f39a1', true],
  ['7f39a2', false],
  ['7f3', false],
  ['f39a', false],
  ['VK 7f39', false],
  ['', false],
])('"%s" is the mark on the sheath of cable 7f39a1: %s', (search, isFound) => {
  expect(isMarkOf(search, idOf('7f39a1'))).toBe(isFound);
});
