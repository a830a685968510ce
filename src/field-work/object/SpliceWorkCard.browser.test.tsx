import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { renderWithLayer } from '../../offline/testing/renderWithLayer.tsx';
import {
  testAssignment,
  testId,
  testObject,
  testOperation,
  testPackage,
} from '../../offline/testing/workFixtures.ts';
import { SpliceWorkCard } from './SpliceWorkCard.tsx';
import { useObjectWork } from './useObjectWork.ts';

const progress = {
  version: 2,
  completed: false,
  updatedBy: { id: testId('colleague'), name: 'Oleg Markow' },
};
const splice = testAssignment('splice', { sourceCable: 'HK 1', sourceTube: 2, progress });
const pop = testObject('P1', { kind: 'Pop', assignments: [splice] });
const stored = testPackage([[pop, {}]]);

function Card({ queue }: { readonly queue: readonly QueuedOperation[] }) {
  const work = useObjectWork(stored, queue, { objectId: pop.id });
  const writes = { queueFieldWrite: async () => true, queueFromDialog: async () => {} };
  return (
    work && (
      <SpliceWorkCard assignment={splice} work={work} writes={writes} isBusy={false} onComment={() => {}} />
    )
  );
}

const delivered = { operationId: testId('op1'), applied: true, appliedAt: '2026-03-01T09:01:00.000Z' };

test.each([
  ['nothing', undefined, 'Oleg Markow · Nicht begonnen'],
  ['a pending operation', {}, 'Abgeschlossen'],
  [
    'a delivered operation whose change the copy lacks',
    { syncStatus: 'SYNCED', serverResult: delivered },
    'Abgeschlossen',
  ],
  ['a refused operation', { syncStatus: 'CONFLICT' }, 'Oleg Markow · Nicht begonnen'],
] as const)(
  'names a colleague only beside the state that the colleague has recorded: %s in the queue',
  async (_what, state, text) => {
    const target = {
      objectType: 'SpliceAssignment',
      objectId: splice.id,
      payload: { completed: true },
    } as const;
    const queue = state ? [testOperation(1, { operationType: 'SPLICE_COMPLETE', ...target }, state)] : [];
    renderWithLayer(<Card queue={queue} />);
    await expect
      .element(page.getByRole('article').getByRole('paragraph').last())
      .toHaveTextContent(new RegExp(`^${text}`));
  },
);
