import { useQuery, useQueryClient } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { readUserId } from '../../core/api/readUserId.ts';
import { WorkPackage } from '../../core/contracts/offlinePackage.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { applyPendingOperations } from '../../offline/packages/applyPendingOperations.ts';
import { findStoredPackage } from '../../offline/packages/findStoredPackage.ts';
import { snapshotIssuedAt } from '../../offline/packages/snapshotIssuedAt.ts';
import { describeRemainingWork } from '../../offline/work/describeRemainingWork.ts';
import type { ObjectRemainingWork } from '../../offline/work/remainingWork.ts';
import { remainingWorkQuery, WORK_LISTS } from './useRemainingWorkQuery.ts';

/**
 * One object's remaining work as lists show it, with queued changes applied: from the last fetched list or the
 * device's copy, whichever is newer. Once a write has invalidated the list, only this object is refetched, since
 * the list of a whole town takes several megabytes.
 */
export function useListedWork(projectId: string, objectId: string): ObjectRemainingWork | undefined {
  const cache = useQueryClient();
  const userId = readUserId(cache);
  const list = remainingWorkQuery(projectId, userId);
  const { data: listed } = useQuery({ ...list, enabled: false });
  const { data: readAlone } = useQuery({
    ...readQuery(
      queryKeys.remainingWorkAt(projectId, userId, objectId),
      apiPath`/projects/${projectId}/offline/package?ids=${objectId}`,
      WorkPackage,
      { lists: WORK_LISTS },
    ),
    enabled: () => cache.getQueryState(list.queryKey)?.isInvalidated === true,
  });
  const offline = useOfflineData();
  const stored = findStoredPackage(offline, projectId);
  const known = [listed, readAlone, stored].flatMap((source) => {
    // A package that is still being downloaded lacks many objects.
    if (!source?.objects.some(({ id }) => id === objectId)) return [];
    return [{ source, issuedAt: Date.parse(snapshotIssuedAt(source, { objectId }) ?? '') || 0 }];
  });
  const [newest] = known.sort((a, b) => b.issuedAt - a.issuedAt);
  const overlay = newest && applyPendingOperations(newest.source, offline.operations);
  const object = overlay?.objects.find(({ id }) => id === objectId);
  return overlay && object && describeRemainingWork(overlay, object);
}
