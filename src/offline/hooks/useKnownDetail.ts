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
 * What a list of the server leaves out: readings and labels that are missing, faults that were reported. The device knows
 * them, unless the work has gone on since. Lists that use it are followed, so that it is never behind for long.
 */
export function useKnownDetail(projectId: string, object: WorkObject): KnownDetail {
  const stored = findStoredPackage(useOfflineData(), projectId);
  const known = stored?.objects.find(({ id }) => id === object.id);
  if (!stored || !known || !hasSameProgress(known, object)) return { isBlocked: needsAttention(object) };
  const work = describeRemainingWork(stored, object);
  return { snapshot: work.snapshot, isBlocked: remainingWorkStatus(work) === 'BLOCKED' };
}
