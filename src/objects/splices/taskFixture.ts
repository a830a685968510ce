import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';

export const idOf = (digit: number) => `${digit}0000000-0000-4000-8000-000000000000`;

/** A splice at a POP. */
export function makeTask(progress: Partial<SpliceTask['progress']> = {}, number = 4): SpliceTask {
  const cable = { cableDesignation: 'HK 1', lineIdentifier: '' };
  const connection = { ...cable, origin: 'POP' as const, kvzId: null };
  return {
    id: idOf(1),
    plan: { id: idOf(2), pop: { designation: 'PoP Aue' } },
    popId: idOf(3),
    sourceTube: { number, rezizCount: 12, connection },
    targetTube: null,
    evs: { number: 2 },
    cassette: { number: 3 },
    position: { code: 'B' },
    progress: { version: 5, completed: false, startedAt: null, updatedAt: '', ...progress },
  };
}
