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
    'both ends, and the drum together with the first',
    { ...both, drumChanged: true },
    cableWith(a, b),
    [
      ['/ends/A', { version: 3, marker: 20, cableDrumId: drum }],
      ['/ends/B', { version: 3, marker: 120.5 }],
    ],
  ],
  ['only the drum', { drumChanged: true }, cableWith(a, b), [['/drum', { cableDrumId: drum }]]],
  [
    'the current version of an end if nothing else in it has changed',
    { endBChanged: true },
    cableWith(a, { ...b, version: 8 }),
    [['/ends/B', { version: 8, marker: 120.5 }]],
  ],
  [
    'the version that the user has seen if a colleague has changed the marker',
    { endBChanged: true },
    cableWith(a, { ...b, version: 8, marker: 7 }),
    [['/ends/B', { version: 3, marker: 120.5 }]],
  ],
  [
    'the version that the user has seen again after a lost answer',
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
