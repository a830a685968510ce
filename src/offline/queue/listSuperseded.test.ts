import { expect, test } from 'vitest';
import type { QueuedOperation, RecordValues } from '../offlineTypes.ts';
import { testId, testOperation } from '../testing/workFixtures.ts';
import { listSuperseded } from './listSuperseded.ts';

const refused = { syncStatus: 'CONFLICT', lastError: 'STALE_WRITE' } as const;
const present = { marker: 107, physicalLabelInstalled: false, cableDrumId: testId('drum') };

test.each<
  [name: string, queue: QueuedOperation[], payload: { marker: number } & RecordValues, ended: number[]]
>([
  ['a new reading supersedes a refused one', [end(1, { marker: 100 }, refused)], { marker: 110 }, [1]],
  [
    'a reading supersedes a refused one and its correction, even with the same value',
    [end(1, { marker: 90 }, refused), end(2, { marker: 100 }, {}, [1])],
    { marker: 100 },
    [1, 2],
  ],
  [
    'a label doesn’t supersede a refused reading',
    [end(1, { marker: 100 }, refused)],
    { marker: 107, physicalLabelInstalled: true },
    [],
  ],
  [
    'a reading doesn’t supersede a refused one on which a new label depends',
    [end(1, { marker: 90 }, refused), end(2, { marker: 90, physicalLabelInstalled: true }, {}, [1])],
    { marker: 100 },
    [],
  ],
  [
    'a label doesn’t supersede a refused reading, even if it supersedes the dependent label',
    [end(1, { marker: 90 }, refused), end(2, { marker: 90, physicalLabelInstalled: true }, {}, [1])],
    { marker: 107, physicalLabelInstalled: true },
    [],
  ],
  [
    'a reading doesn’t supersede a refused one on which a closure’s direction depends',
    [end(1, { marker: 90 }, refused), tick(2, [1])],
    { marker: 100 },
    [],
  ],
  [
    'a reading with a label supersedes a refused label',
    [
      end(
        1,
        { marker: 90, physicalLabelInstalled: true },
        { ...refused, seen: { marker: 90, physicalLabelInstalled: false } },
      ),
    ],
    { marker: 100, physicalLabelInstalled: true },
    [1],
  ],
  [
    'a reading supersedes a refused one whose drum the server already has',
    [
      end(
        1,
        { marker: 90, cableDrumId: testId('drum') },
        { ...refused, seen: { marker: 80, cableDrumId: null } },
      ),
    ],
    { marker: 100 },
    [1],
  ],
  ['a reading doesn’t supersede a pending one', [end(1, { marker: 100 }, {})], { marker: 110 }, []],
])('%s', (_name, queue, payload, ended) => {
  const { wire } = end(9, payload, {});
  const decided = listSuperseded(queue, { wire, seen: present }, () => present);
  expect(decided.map(({ localSequence }) => localSequence)).toEqual(ended);
});

test('a refused reading and its dependent entry are superseded once both have been entered again', () => {
  const queue = [end(1, { marker: 90 }, refused), tick(2, [1]), end(3, { marker: 100 }, {})];
  const again = tick(4, []);
  const readShown = ({ operationType }: { operationType: string }) =>
    operationType === 'CABLE_MARKER' ? { marker: 100 } : { prepared: false };
  expect(listSuperseded(queue, again, readShown)).toEqual(queue.slice(0, 2));
});

/** An entry at a cable end. The user saw 80 m and no label, or their own previous entry. */
function end(
  position: number,
  payload: { marker: number } & RecordValues,
  state: Partial<QueuedOperation>,
  after: number[] = [],
): QueuedOperation {
  const wire = {
    operationType: 'CABLE_MARKER',
    objectType: 'CableEnd',
    objectId: testId('end'),
    payload,
  } as const;
  const dependsOn = after.map((other) => testId(`op${other}`));
  const seen = {
    marker: 'physicalLabelInstalled' in payload ? payload.marker : 80,
    physicalLabelInstalled: false,
  };
  return testOperation(position, { ...wire, dependsOn }, { seen, ...state });
}

function tick(position: number, after: number[]): QueuedOperation {
  const dependsOn = after.map((other) => testId(`op${other}`));
  const wire = {
    operationType: 'MUFFE_DIRECTION',
    objectType: 'MuffeCableWork',
    payload: { prepared: true },
  } as const;
  return testOperation(position, { ...wire, objectId: testId('work'), dependsOn }, {});
}

test('the refused start and completion of a splice are superseded once both have been entered again', () => {
  const step = (position: number, operationType: 'SPLICE_START' | 'SPLICE_COMPLETE', after: number[]) => {
    const wire = { objectType: 'SpliceAssignment', objectId: testId('pair') } as const;
    const dependsOn = after.map((other) => testId(`op${other}`));
    const payload = operationType === 'SPLICE_START' ? {} : { completed: true };
    return testOperation(position, { ...wire, operationType, payload, dependsOn }, {});
  };
  const seen = { started: false, completed: false };
  const start = { ...step(1, 'SPLICE_START', []), ...refused, seen };
  const completion = { ...step(2, 'SPLICE_COMPLETE', [1]), seen: { started: true, completed: false } };
  const again = { ...step(3, 'SPLICE_START', []), seen };
  const completed = { ...step(4, 'SPLICE_COMPLETE', [3]), seen: { started: true, completed: false } };
  const showNothing = () => undefined;
  expect(listSuperseded([start, completion], again, showNothing)).toEqual([]);
  expect(listSuperseded([start, completion, again], completed, showNothing)).toEqual([start, completion]);
});
