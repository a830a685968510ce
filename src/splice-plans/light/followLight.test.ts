import { expect, test } from 'vitest';
import type { EndpointType } from '../../core/contracts/enumerations.ts';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { makeCable, makeEnd } from '../../editing/editingFixtures.ts';
import { followLight, type Surroundings } from './followLight.ts';

/** POP → A → B → C, with cabinets at A and C and one at B that uses nothing yet. */
const network = [
  lay(1, 'POP', 'MUFFE A'),
  lay(2, 'MUFFE A', 'KVZ a', [1, 2]),
  lay(3, 'MUFFE A', 'MUFFE B'),
  lay(4, 'MUFFE B', 'KVZ b', []),
  lay(5, 'MUFFE B', 'MUFFE C'),
  lay(6, 'MUFFE C', 'KVZ c', [1]),
];
const all = [1, 2, 3, 4];

test.each<{
  readonly name: string;
  readonly at: string;
  /** Numbers of the tubes, by the number of the cable. */
  readonly reserves?: Readonly<Record<number, readonly number[]>>;
  /** Cable and tube of the source, then of the target. */
  readonly splices?: readonly (readonly [number, number, number, number])[];
  readonly beyond?: Readonly<Record<number, { assigned?: number[]; reserved?: number[] }>>;
  readonly extra?: readonly PlanningCable[];
  readonly unlit: readonly string[];
}>([
  { name: 'nothing is decided yet', at: 'MUFFE A', unlit: [] },
  {
    name: 'the cabinet uses a tube in reserve',
    at: 'MUFFE A',
    reserves: { 1: all, 2: [2, 3] },
    unlit: ['KVZ a: 2'],
  },
  { name: 'the cabinet keeps it anyway', at: 'MUFFE A', reserves: { 2: [3, 4] }, unlit: [] },
  {
    name: 'everything behind a cable in reserve is dark, but for what wants no light',
    at: 'MUFFE A',
    reserves: { 3: all },
    unlit: ['MUFFE B', 'MUFFE C', 'KVZ c'],
  },
  { name: 'what arrives may stay in reserve', at: 'MUFFE B', reserves: { 3: all }, unlit: [] },
  { name: 'a part of a cable on is enough', at: 'MUFFE A', reserves: { 3: [2, 3, 4] }, unlit: [] },
  {
    name: 'the next closure goes on with what ends here',
    at: 'MUFFE A',
    reserves: { 3: [2, 3, 4] },
    beyond: { 3: { assigned: [1, 2] } },
    unlit: ['MUFFE B: 2'],
  },
  {
    name: 'what is spliced on had ended before',
    at: 'MUFFE C',
    reserves: { 6: [2, 3] },
    splices: [[5, 3, 6, 1]],
    beyond: { 5: { assigned: [1], reserved: [2, 3, 4] } },
    unlit: ['KVZ c: 1 < MUFFE B'],
  },
  {
    name: 'a second way brings light',
    at: 'MUFFE A',
    reserves: { 3: all },
    extra: [lay(7, 'POP', 'MUFFE C')],
    unlit: [],
  },
  {
    name: 'a cable that gets its light from here is taken for one that brings it',
    at: 'MUFFE A',
    reserves: { 1: all, 2: [2, 3, 4], 3: [2, 3, 4] },
    splices: [[3, 1, 2, 1]],
    unlit: ['KVZ a', 'MUFFE B', 'MUFFE C', 'KVZ c'],
  },
  {
    name: 'a ring brings light also from the far side',
    at: 'MUFFE A',
    reserves: { 1: all, 2: [2, 3, 4], 3: [2, 3, 4] },
    splices: [[3, 1, 2, 1]],
    extra: [lay(7, 'POP', 'MUFFE C')],
    unlit: ['KVZ a: 2'],
  },
  {
    name: 'a splice joins its tubes whichever of them it names first',
    at: 'MUFFE A',
    reserves: { 1: [2, 3, 4], 3: [2, 3, 4] },
    splices: [[3, 1, 1, 1]],
    unlit: [],
  },
  {
    name: 'a POP keeps a whole cable',
    at: 'POP',
    reserves: { 1: all },
    unlit: ['MUFFE A', 'KVZ a', 'MUFFE B', 'MUFFE C', 'KVZ c'],
  },
])('$name', ({ at, reserves = {}, splices = [], beyond = {}, extra = [], unlit }) => {
  const cables = network.filter(({ ends }) => ends.some(({ endpoint }) => endpoint.id === at));
  const idOf = (cable: number) => network[cable - 1]?.id ?? '';
  const tubeId = (cable: number, number: number) => `${idOf(cable)} ${number}`;
  const usesBeyond: Surroundings['usesBeyond'] = new Map(
    Object.entries(beyond).map(([cable, use]) => [
      idOf(Number(cable)),
      { assigned: [], reserved: [], ...use },
    ]),
  );
  const { unlitPoints } = followLight(
    {
      ownerId: at,
      cables,
      tubes: cables.flatMap(({ id }) =>
        all.map((number) => ({ id: `${id} ${number}`, connectionId: id, number, rezizCount: 12 })),
      ),
      reserved: new Set(
        Object.entries(reserves).flatMap(([cable, numbers]) =>
          numbers.map((number) => tubeId(Number(cable), number)),
        ),
      ),
      splices: splices.map(([trunk, source, feeder, target]) => ({
        sourceTubeId: tubeId(trunk, source),
        targetTubeId: tubeId(feeder, target),
      })),
    },
    { network: [...network, ...extra], usesBeyond },
  );
  const names = unlitPoints.map(({ endpoint, tubes, keptAt }) =>
    [endpoint.id, tubes && `: ${tubes.numbers.join()}`, keptAt && ` < ${keptAt.id}`].filter(Boolean).join(''),
  );
  expect(names).toEqual(unlit);
});

/** Points go by their kind and name. */
function lay(number: number, a: string, b: string, kvzActiveGroups?: number[]): PlanningCable {
  const endAt = (id: string) => {
    const type = id.split(' ')[0] as EndpointType;
    return makeEnd({ endpoint: { id, type, label: id, address: '' } });
  };
  return {
    ...makeCable({ id: `cable ${number}` }),
    ends: [endAt(a), endAt(b)],
    kvzId: kvzActiveGroups ? b : null,
    muffeAId: null,
    muffeBId: null,
    kvzPlanConfigured: kvzActiveGroups !== undefined,
    kvzActiveGroups: kvzActiveGroups ?? [],
  };
}
