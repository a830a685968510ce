import { expect, test } from 'vitest';
import type { EndpointType } from '../../core/contracts/enumerations.ts';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import type { RouteStep } from '../../core/contracts/routeTrace.ts';
import { makeCable, makeEnd } from '../../editing/editingFixtures.ts';
import { followLight } from './followLight.ts';
import type { UnlitPoint } from './joinUnlit.ts';
import type { PlanUse } from './PlanUse.ts';
import type { TubePath } from './readPaths.ts';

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
  /** Paths by the plans in force, as `readPath` takes them. */
  readonly inForce?: readonly string[];
  readonly network?: readonly PlanningCable[];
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
  {
    name: 'the cabinet has a second cable, and its closure as well',
    at: 'MUFFE A',
    reserves: { 1: all, 2: [2, 3], 3: [2, 3, 4] },
    inForce: ['3#2 > MUFFE B > 5#1 > MUFFE C ?'],
    extra: [lay(8, 'MUFFE A', 'KVZ a', [1])],
    unlit: ['KVZ a: cable 2 2', 'MUFFE C: 1'],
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
    name: 'a closure goes on with what ends here',
    at: 'MUFFE A',
    reserves: { 3: [2, 3, 4] },
    inForce: ['3#1 > MUFFE B > 5#4 > MUFFE C ?', '3#2 > MUFFE B > 5#1 > MUFFE C ?', '3#3 > MUFFE B -'],
    unlit: ['MUFFE C: 1'],
  },
  {
    name: 'a cabinet two closures further goes on with it',
    at: 'POP',
    reserves: { 1: [2, 3, 4] },
    inForce: ['1#1 > MUFFE A > 2#1 > KVZ a', '1#2 > MUFFE A > 3#2 > MUFFE B > 5#1 > MUFFE C > 6#1 > KVZ c'],
    unlit: ['KVZ c: 1'],
  },
  {
    name: 'a house further on hangs on it',
    at: 'POP',
    reserves: { 1: [2, 3, 4] },
    inForce: ['1#2 > MUFFE A > 3#1 > MUFFE B @ Haus 5'],
    unlit: ['MUFFE B Haus 5: 1'],
  },
  {
    name: 'what is spliced on had ended two closures before',
    at: 'MUFFE C',
    reserves: { 6: [2, 3] },
    splices: [[5, 3, 6, 1]],
    inForce: ['POP - > 1#4 > MUFFE A > 3#2 > MUFFE B > 5#3 > MUFFE C ?'],
    unlit: ['KVZ c: 1 < POP'],
  },
  {
    name: 'it is passed on to the next closure',
    at: 'MUFFE B',
    splices: [[3, 2, 5, 1]],
    inForce: ['POP - > 1#4 > MUFFE A > 3#2 > MUFFE B ?'],
    unlit: ['MUFFE C: 1 < POP'],
  },
  {
    name: 'it has its light from a splice unit far away',
    at: 'MUFFE C',
    reserves: { 6: [2, 3] },
    splices: [[5, 3, 6, 1]],
    inForce: ['POP > 1#4 > MUFFE A > 3#2 > MUFFE B > 5#3 > MUFFE C ?'],
    unlit: [],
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
    unlit: ['MUFFE B', 'MUFFE C', 'KVZ c', 'KVZ a'],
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
  {
    name: 'two cabinets are joined to each other, and no POP is there yet',
    at: 'MUFFE B',
    splices: [[3, 1, 4, 1]],
    inForce: ['KVZ a > 2#1 > MUFFE A > 3#1 > MUFFE B ?'],
    network: network.slice(1),
    unlit: ['KVZ a', 'KVZ b'],
  },
  {
    name: 'they are joined although there is one',
    at: 'MUFFE B',
    splices: [[3, 1, 4, 1]],
    inForce: ['KVZ a > 2#1 > MUFFE A > 3#1 > MUFFE B ?'],
    unlit: ['KVZ a: 1', 'KVZ b: 1'],
  },
])('$name', ({ at, reserves = {}, splices = [], inForce = [], extra = [], unlit, ...given }) => {
  const laid = [...(given.network ?? network), ...extra];
  const use = planAt(at, laid, reserves, splices);
  const { unlitPoints, lacksPop } = followLight(use, { network: laid, paths: readPaths(inForce) });
  expect(unlitPoints.map((point) => describe(point).replace(` < ${at}`, ''))).toEqual(unlit);
  expect(lacksPop).toBe(given.network !== undefined);
});

test('drafts that come into force together are followed as one', () => {
  const replaced = lay(9, 'MUFFE A', 'MUFFE B');
  const foreseen = network.map((cable) => (cable.id === idOf(3) ? replaced : cable));
  const [here, ...together] = [
    planAt('MUFFE B', foreseen, {}, [
      [9, 1, 5, 1],
      [9, 2, 5, 2],
    ]),
    planAt('MUFFE A', foreseen, { 9: [2, 3, 4] }, [[1, 1, 9, 1]]),
  ] as const;
  const paths = readPaths(['1#1 > POP', '5#1 > MUFFE C > 6#1 > KVZ c', '5#2 > MUFFE C > 6#2 > KVZ c']);
  expect(followLight(here, { network, paths, together }).unlitPoints.map(describe)).toEqual([
    'KVZ c: 2 < MUFFE A',
  ]);
});

function describe({ endpoint, tubes, keptAt }: UnlitPoint): string {
  const isOneOfSeveral = (tubes?.among?.length ?? 0) > 1;
  const dark = tubes && `: ${isOneOfSeveral ? `${tubes.cable?.id} ` : ''}${tubes.numbers.join()}`;
  return [endpoint.id, dark, keptAt && ` < ${keptAt.id}`].filter(Boolean).join('');
}

function idOf(cable: number): string {
  return `cable ${cable}`;
}

function planAt(
  ownerId: string,
  laid: readonly PlanningCable[],
  reserves: Readonly<Record<number, readonly number[]>>,
  splices: readonly (readonly [number, number, number, number])[],
): PlanUse {
  const cables = laid.filter(({ ends }) => ends.some(({ endpoint }) => endpoint.id === ownerId));
  const tubeId = (cable: number, number: number) => `${idOf(cable)} ${number}`;
  return {
    ownerId,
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
  };
}

/** "POP > 1#4 > MUFFE A ?" is a tube with its place at the POP, for which the closure has no plan; "-" is a reserve, "@" a house. */
function readPaths(texts: readonly string[]) {
  const paths = new Map<string, Map<number, TubePath>>();
  for (const text of texts) {
    const steps = text.split(' > ').map(readStep);
    for (const [position, step] of steps.entries()) {
      if (step.type !== 'CABLE') continue;
      const ofCable = paths.get(step.id) ?? new Map<number, TubePath>();
      paths.set(step.id, ofCable.set(step.tubeNumber, { steps, position }));
    }
  }
  return paths;
}

function readStep(text: string): RouteStep {
  const [cable, tubeNumber] = text.split('#').map(Number);
  if (cable && tubeNumber) return { type: 'CABLE', id: idOf(cable), tubeNumber } as unknown as RouteStep;
  const [place = '', house] = text.split(' @ ');
  const id = place.replace(/ [-?]$/, '');
  const state = text.endsWith('-') ? 'RESERVE' : text.endsWith('?') ? 'UNPLANNED' : 'NOT_STARTED';
  const point = { id, popId: id, house, state, assignmentId: state === 'NOT_STARTED' ? 'splice' : null };
  return { ...point, type: id === 'POP' ? 'POP_EVS' : id.split(' ')[0] } as unknown as RouteStep;
}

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
