/*
 * Checks how joinUnlit merges what several tubes or plans say of the same point. Each case writes
 * its points as short tuples, which the test turns into real points; the joined result is
 * flattened to one text per point and compared in order.
 */
import { expect, test } from 'vitest';
import { joinUnlit, type UnlitPoint } from './joinUnlit.ts';

test.each<{
  readonly name: string;
  /** Point, its cable and tubes unless it is wholly dark, and what keeps its light. */
  readonly points: readonly (readonly [point: string, tubes?: string, keptAt?: string])[];
  readonly joined: readonly string[];
}>([
  {
    name: 'several tubes of several cables',
    points: [
      ['KVz 1', 'A 2'],
      ['KVz 2', 'B 1'],
      ['KVz 1', 'A 1'],
      ['KVz 1', 'C 1'],
    ],
    joined: ['KVz 1: A 1,2; C 1', 'KVz 2: B 1'],
  },
  {
    name: 'a tube that only one plan can follow to its reserve',
    points: [
      ['KVz 1', 'A 1,2'],
      ['KVz 1', 'A 2', 'M1'],
    ],
    joined: ['KVz 1: A 1; A 2 < M1'],
  },
  {
    name: 'a point that one plan cuts off as a whole',
    points: [['KVz 1', 'A 1', 'M1'], ['KVz 1'], ['KVz 1']],
    joined: ['KVz 1:  < M1'],
  },
])('names once $name', ({ points, joined }) => {
  const unlit = points.map(([id, tubes, keeper]): UnlitPoint => {
    // 'A 1,2' gives cable A and tubes 1 and 2.
    const [cableId = '', numbers = ''] = tubes?.split(' ') ?? [];
    const dark = { cable: { id: cableId, ends: [] }, numbers: numbers.split(',').map(Number) };
    const keptAt = keeper ? pointAt(keeper) : undefined;
    // Without tubes nothing is spread in, so the key is missing and the point counts as wholly
    // dark.
    return { endpoint: pointAt(id), keptAt, ...(tubes && { tubes: dark }) };
  });
  const texts = joinUnlit(unlit).map(({ endpoint, parts }) => {
    // A part without tubes starts with ' < ', hence the double space in 'KVz 1:  < M1'.
    const names = parts.map(({ tubes, keptAt }) =>
      [tubes && `${tubes.cable?.id} ${tubes.numbers.join()}`, keptAt && ` < ${keptAt.id}`].join(''),
    );
    return `${endpoint.id}: ${names.join('; ')}`;
  });
  expect(texts).toEqual(joined);
});

function pointAt(id: string) {
  return { id, label: id, address: null };
}
