import type { SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { WorkObject } from '../../core/contracts/work.ts';
import { findStoredPackage } from '../packages/findStoredPackage.ts';
import { describeRemainingWork } from '../work/describeRemainingWork.ts';
import { needsAttention, remainingWorkStatus } from '../work/workStatus.ts';
import { useOfflineData } from './useOfflineData.ts';

interface KnownDetail {
  readonly snapshot?: SnapshotData | null;
  readonly isBlocked: boolean;
}

/**
 * What a list of the server leaves out: readings and labels that are missing, faults that were reported. The device knows
 * them, unless the work has gone on since.
 */
export function useKnownDetail(projectId: string, object: WorkObject): KnownDetail {
  const stored = findStoredPackage(useOfflineData(), projectId);
  const known = stored?.objects.find(({ id }) => id === object.id);
  const isInStep = known?.status === object.status && known.progress.percent === object.progress.percent;
  if (!stored || !isInStep) return { isBlocked: needsAttention(object) };
  const work = describeRemainingWork(stored, object);
  return { snapshot: work.snapshot, isBlocked: remainingWorkStatus(work) === 'BLOCKED' };
}
