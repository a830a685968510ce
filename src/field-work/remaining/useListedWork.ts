import { useQuery, useQueryClient } from '@tanstack/react-query';
import { readUserId } from '../../core/api/readUserId.ts';
import type { WorkPackage } from '../../core/contracts/offlinePackage.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { findStoredPackage } from '../../offline/packages/findStoredPackage.ts';
import { snapshotIssuedAt } from '../../offline/packages/snapshotIssuedAt.ts';
import { describeRemainingWork } from '../../offline/work/describeRemainingWork.ts';
import type { ObjectRemainingWork } from '../../offline/work/remainingWork.ts';
import { remainingWorkQuery } from './useRemainingWorkQuery.ts';

/**
 * What is left at one object as the lists tell it: from what the project's list read last, or from the device's copy where that
 * is newer. It asks the server for nothing.
 */
export function useListedWork(projectId: string, objectId: string): ObjectRemainingWork | undefined {
  const userId = readUserId(useQueryClient());
  const { data: listed } = useQuery({ ...remainingWorkQuery(projectId, userId), enabled: false });
  const stored = findStoredPackage(useOfflineData(), projectId);
  const issuedAt = (source: WorkPackage) => Date.parse(snapshotIssuedAt(source, { objectId }) ?? '') || 0;
  const [newest] = [listed, stored]
    .filter((source) => source !== undefined)
    .sort((a, b) => issuedAt(b) - issuedAt(a));
  const object = newest?.objects.find(({ id }) => id === objectId);
  return newest && object && describeRemainingWork(newest, object);
}
