import { describe, expect, it } from 'vitest';
import {
  type CableLengthEntry,
  hasUnsavedLength,
  markAsSaved,
  markAsSent,
  openCableLength,
  prepareCableLengthSave,
} from './cableLengthEntry.ts';

const cable = {
  id: 'cable',
  directionLabel: 'M1 → 12A07',
  cableName: 'K1',
  rezizCount: 96,
  cableDrumId: 'drum',
  ends: [makeEnd('A', 20, true), makeEnd('B', 120.5, false)],
};
const entry = openCableLength(cable, 'de-DE');

it.each<[string, Partial<CableLengthEntry>, object]>([
  ['a marker', { typedA: '21,5' }, { markerA: 21.5, endAChanged: true }],
  ['an erased marker', { typedB: '' }, { markerB: null, endBChanged: true }],
  ['the drum', { drumId: '' }, { cableDrumId: null, drumChanged: true }],
  ['a ticked label', { label: true }, { labelInstalled: true, endBChanged: true }],
  ['an unticked label', { label: false }, { labelInstalled: false, endAChanged: true }],
])('saves %s and names nothing else as changed', (_what, fields, expected) => {
  expect(prepareCableLengthSave({ ...entry, ...fields }, cable)).toEqual({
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

it.each(['120.5.1', '1,1234567', 'zwölf'])('refuses the marker %j', (typedA) => {
  expect(prepareCableLengthSave({ ...entry, typedA }, cable)).toBe('invalid');
});

describe('when the cable has changed since it was chosen', () => {
  const typed = { ...entry, typedA: '21' };

  it.each([
    ['a marker', { ends: [makeEnd('A', 20, true), makeEnd('B', 119, false)] }],
    ['a label', { ends: [makeEnd('A', 20, true), makeEnd('B', 120.5, true)] }],
    ['the drum', { cableDrumId: null }],
  ])('saves nothing over %s of a colleague', (_what, change) => {
    expect(prepareCableLengthSave(typed, { ...cable, ...change })).toBe('stale');
  });

  it('goes on when only versions have risen, and sends those', () => {
    const ends = cable.ends.map((end) => ({ ...end, version: 9 }));
    expect(prepareCableLengthSave(typed, { ...cable, ends })).toMatchObject({ endA: { version: 9 } });
  });

  it('knows what it has saved itself, also of one end alone', () => {
    const sent = markAsSent({ ...typed, typedB: '121' });
    const halfSaved = { ...cable, ends: [makeEnd('A', 21, true), makeEnd('B', 120.5, false)] };
    expect(hasUnsavedLength(sent)).toBe(true);
    expect(prepareCableLengthSave(sent, halfSaved)).toMatchObject({ endAChanged: false, endBChanged: true });

    const saved = markAsSaved(sent);
    const current = { ...cable, ends: [makeEnd('A', 21, true), makeEnd('B', 121, false)] };
    expect(hasUnsavedLength(saved)).toBe(false);
    expect(prepareCableLengthSave(saved, current)).toBe('unchanged');
  });
});

function makeEnd(side: string, marker: number, physicalLabelInstalled: boolean) {
  return { id: side, side, version: 1, marker, physicalLabelInstalled };
}
