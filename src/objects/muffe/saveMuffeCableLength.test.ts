import { expect, it } from 'vitest';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import type { CableConnectionWithDrum, CableEnd } from '../../core/contracts/cables.ts';
import type { CableLengthSave } from '../../editing/cables/cableLengthEntry.ts';
import { makeCable, makeEnd } from '../../editing/editingFixtures.ts';
import { saveMuffeCableLength } from './saveMuffeCableLength.ts';

const id = (number: number) => `dddddddd-0000-4000-8000-00000000000${number}`;
const [drum, otherDrum] = [id(5), id(6)];
const [a, b] = [makeEnd({ side: 'A', version: 3 }), makeEnd({ side: 'B', version: 3 })];
const both = { endAChanged: true, endBChanged: true };
const typed = { markerA: 20, markerB: 120.5 };

it.each<[string, Partial<CableLengthSave<CableEnd>>, CableConnectionWithDrum, [string, object][]]>([
  [
    'both ends; the drum goes with the first',
    { ...both, drumChanged: true },
    cableWith(a, b),
    [
      ['/ends/A', { version: 3, marker: 20, cableDrumId: drum }],
      ['/ends/B', { version: 3, marker: 120.5 }],
    ],
  ],
  ['a drum alone', { drumChanged: true }, cableWith(a, b), [['/drum', { cableDrumId: drum }]]],
  [
    'over the current version, where only that has risen',
    { endBChanged: true },
    cableWith(a, { ...b, version: 8 }),
    [['/ends/B', { version: 8, marker: 120.5 }]],
  ],
  [
    'over the version that was seen, where a colleague has read another marker',
    { endBChanged: true },
    cableWith(a, { ...b, version: 8, marker: 7 }),
    [['/ends/B', { version: 3, marker: 120.5 }]],
  ],
  [
    'again over the version that was seen, after an answer that got lost: the write looks for it',
    { ...both, drumChanged: true },
    cableWith({ ...a, version: 4, marker: 20 }, b, drum),
    [
      ['/ends/A', { version: 3, marker: 20, cableDrumId: drum }],
      ['/ends/B', { version: 3, marker: 120.5 }],
    ],
  ],
])('saving the readings of a cable sends %s', async (_, changed, stored, expected) => {
  const sent: ServerWrite[] = [];
  await saveMuffeCableLength(makeSave(changed), {
    readCable: async () => stored,
    write: async (write) => sent.push(write),
  });
  const path = `/projects/${stored.projectId}/cables/${stored.id}`;
  expect(sent.map((write) => [write.path, write.body])).toEqual(
    expected.map(([below, body]) => [`${path}${below}`, body]),
  );
});

it('sends no further readings after a failure', async () => {
  const sent: ServerWrite[] = [];
  const saving = saveMuffeCableLength(makeSave(both), {
    readCable: async () => cableWith(a, b),
    write: async (write) => {
      sent.push(write);
      throw new Error('refused');
    },
  });
  await expect(saving).rejects.toThrow('refused');
  expect(sent).toHaveLength(1);
});

function makeSave(changed: Partial<CableLengthSave<CableEnd>>): CableLengthSave<CableEnd> {
  const cable = { directionLabel: '', cableName: '', rezizCount: null, cableDrumId: otherDrum, ends: [a, b] };
  return {
    cable: { id: id(1), ...cable },
    ...{ endA: a, endB: b, ...typed, cableDrumId: drum },
    ...{ endAChanged: false, endBChanged: false, drumChanged: false },
    ...changed,
  };
}

function cableWith(endA: CableEnd, endB: CableEnd, cableDrumId = otherDrum): CableConnectionWithDrum {
  return makeCable({ ends: [endA, endB], cableDrumId });
}
