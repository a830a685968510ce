import { expect, test } from 'vitest';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { nameTarget, nameTask } from '../../splice-plans/progress/spliceTasks.ts';
import { selectTasks } from './selectTasks.ts';

interface Made extends Partial<SpliceTask> {
  readonly from: readonly [cable: string, tube: number, kvzId?: string];
  readonly onto?: readonly [cable: string, tube: number, kvzId?: string];
  /** The day of the last change; begins with "✓" if the splice is completed. */
  readonly at?: string;
}

function tube([cableDesignation, number, kvzId]: readonly [string, number, string?]) {
  const origin = cableDesignation.startsWith('HK') ? ('POP' as const) : ('DISTRIBUTION' as const);
  return {
    number,
    rezizCount: 12,
    connection: { cableDesignation, lineIdentifier: '', origin, kvzId: kvzId ?? null },
  };
}

function task({ from, onto, at = '01', ...rest }: Made): SpliceTask {
  const isAtPop = rest.evs !== undefined;
  const plan = { id: 'p' };
  return {
    id: 't',
    plan: isAtPop
      ? { ...plan, pop: { designation: 'PoP Aue' } }
      : { ...plan, muffe: { designation: 'M1', schacht: { number: 'S3', address: 'Uferweg 3' } } },
    ...(isAtPop ? { popId: 'aue' } : { muffeId: 'm1' }),
    sourceTube: tube(from),
    targetTube: onto ? tube(onto) : null,
    evs: null,
    cassette: { number: 3 },
    position: { code: 'B' },
    progress: {
      version: 0,
      completed: at.startsWith('✓'),
      startedAt: null,
      updatedAt: `2026-01-${at.replace('✓', '')}T00:00:00Z`,
    },
    ...rest,
  };
}

const tasks = [
  task({ from: ['HK 10', 1], onto: ['VK 1', 5, 'k1'], at: '04' }),
  task({ from: ['HK 2', 11], onto: ['VK 1', 2, 'k1'], at: '✓03' }),
  task({ from: ['HK 2', 2], evs: { number: 2 }, at: '05' }),
  task({ from: ['HK 2', 2], onto: ['VK 2', 1, 'k2'], at: '✓01' }),
  task({ from: ['VK 9', 4, 'k1'], onto: ['VK 3', 4], at: '02' }),
  task({ from: ['HK 1', 1], onto: ['HA 7', 1], targetKind: 'HOUSE_DROP' }),
  task({ from: ['HK 1', 2] }),
];

const whole = { search: '', state: 'all', sort: 'label' };

test.each([
  [{}, ['HK 2 2 → VK 2 1', 'HK 2 2 → EVS 2', 'HK 2 11 → VK 1 2', 'HK 10 1 → VK 1 5', 'VK 9 4 → VK 3 4']],
  [{ objectId: 'k1' }, ['HK 2 11 → VK 1 2', 'HK 10 1 → VK 1 5', 'VK 9 4 → VK 3 4']],
  [{ objectId: 'aue' }, ['HK 2 2 → EVS 2']],
  [{ state: 'done' }, ['HK 2 2 → VK 2 1', 'HK 2 11 → VK 1 2']],
  [{ state: 'active', search: 'uferweg' }, ['HK 10 1 → VK 1 5', 'VK 9 4 → VK 3 4']],
  [{ search: 'pop aue' }, ['HK 2 2 → EVS 2']],
  [{ search: 'vk 2' }, ['HK 2 2 → VK 2 1']],
  [
    { sort: 'status' },
    ['HK 2 2 → EVS 2', 'HK 10 1 → VK 1 5', 'VK 9 4 → VK 3 4', 'HK 2 2 → VK 2 1', 'HK 2 11 → VK 1 2'],
  ],
  [
    { sort: 'updated' },
    ['HK 2 2 → EVS 2', 'HK 10 1 → VK 1 5', 'HK 2 11 → VK 1 2', 'VK 9 4 → VK 3 4', 'HK 2 2 → VK 2 1'],
  ],
])('selects and sorts the splices for %j', (wish, expected) => {
  expect(selectTasks(tasks, { ...whole, ...wish }).map(describe)).toEqual(expected);
});

test('names a splice after the tube that it comes from, and its target', () => {
  const [toTube, , toEvs, , ofCabinet] = tasks;
  expect(
    [toTube, toEvs, ofCabinet].map((made) => made && [nameTask(made, []), nameTarget(made, [])]),
  ).toEqual([
    ['HK 10 · HK-Bd 1', 'VK 1 · Bd 5'],
    ['HK 2 · HK-Bd 2', 'EVS 2 · 3/B'],
    ['VK 9 · Bd 4', 'VK 3 · HK-Bd 4'],
  ]);
});

function describe({ sourceTube, targetTube, evs }: SpliceTask): string {
  const name = ({ number, connection }: SpliceTask['sourceTube']) =>
    `${connection.cableDesignation} ${number}`;
  return `${name(sourceTube)} → ${targetTube ? name(targetTube) : `EVS ${evs?.number}`}`;
}
