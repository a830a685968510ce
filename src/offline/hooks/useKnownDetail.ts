import type { SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { WorkObject } from '../../core/contracts/work.ts';
import { findStoredPackage } from '../packages/findStoredPackage.ts';
import { hasSameProgress } from '../packages/listedState.ts';
import { describeRemainingWork } from '../work/describeRemainingWork.ts';
import { needsAttention, remainingWorkStatus } from '../work/workStatus.ts';
import { useOfflineData } from './useOfflineData.ts';

interface KnownDetail {
  readonly snapshot?: SnapshotData | null;
  readonly isBlocked: boolean;
}

/**
 * Details that server lists leave out: missing readings and labels, reported faults. They come from the device's
 * copy, unless the object's progress has changed since. Needs `useRefreshStoredWork` to keep the copy fresh.
 */
export function useKnownDetail(projectId: string, object: WorkObject): KnownDetail {
  const stored = findStoredPackage(useOfflineData(), projectId);
  const known = stored?.objects.find(({ id }) => id === object.id);
  if (!stored || !known || !hasSameProgress(known, object)) return { isBlocked: needsAttention(object) };
  const work = describeRemainingWork(stored, object);
  return { snapshot: work.snapshot, isBlocked: remainingWorkStatus(work) === 'BLOCKED' };
}
