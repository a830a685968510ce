import type { PopDetail } from '../../core/contracts/pops.ts';

type Progress = Pick<PopDetail, 'spliceComplete' | 'spliceStatus' | 'required' | 'completed'>;

/** Returns the state of a POP's splices, for its badge. Without an approved plan, they count as not started. */
export function readPopStatus({ spliceComplete, spliceStatus }: Progress) {
  if (spliceComplete) return 'COMPLETED';
  return spliceStatus === 'IN_PROGRESS' ? 'IN_PROGRESS' : 'NOT_STARTED';
}

export function readPopPercent({ required, completed, spliceComplete }: Progress): number {
  if (required > 0) return Math.round((completed / required) * 100);
  return spliceComplete ? 100 : 0;
}
