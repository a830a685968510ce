import { expect, it } from 'vitest';
import { type CableLengthValues, prepareCableLengthSave, readCableLength } from './cableLengthEntry.ts';

const cable = {
  id: 'cable',
  directionLabel: 'M1 → 12A07',
  cableName: 'K1',
  rezizCount: 96,
  cableDrumId: 'drum',
  ends: [makeEnd('A', 20, true), makeEnd('B', 120.5, false)],
};

it.each<[string, Partial<CableLengthValues>, object]>([
  ['a marker', { markerA: 21.5 }, { markerA: 21.5, endAChanged: true }],
  ['a cleared marker', { markerB: null }, { markerB: null, endBChanged: true }],
  ['the drum', { drumId: '' }, { cableDrumId: null, drumChanged: true }],
  ['a checked label', { labelA: true, labelB: true }, { labelInstalled: true, endBChanged: true }],
  ['an unchecked label', { labelA: false, labelB: false }, { labelInstalled: false, endAChanged: true }],
])('saves %s, and marks nothing else as changed', (_what, fields, expected) => {
  expect(prepareCableLengthSave({ ...readCableLength(cable), ...fields }, cable)).toEqual({
    cable,
    endA: cable.ends[0],
    endB: cable.ends[1],
    markerA: 20,
    markerB: 120.5,
    cableDrumId: 'drum',
    endAChanged: false,
    endBChanged: false,
    drumChanged: false,
    ...expected,
  });
});

function makeEnd(side: string, marker: number, physicalLabelInstalled: boolean) {
  return { id: side, side, version: 1, marker, physicalLabelInstalled };
}
