import { useCallback } from 'react';
import type { WorkObject } from '../../core/contracts/work.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { queuedOperationPath } from '../../offline/queue/queuedOperationPath.ts';

/**
 * Returns the URL where a splice can be unmarked; undefined if that needs a connection and there is none.
 * `waitingOperationId` is the pending operation that marked the splice as done or started, if there is one.
 */
export type FindWayBack = (spliceId: string, waitingOperationId: string | undefined) => string | undefined;

/**
 * Finds where a splice can be unmarked: in the queue while its operation is pending, afterwards in the server's
 * plan, which needs a connection. The returned function is stable until the server becomes available or
 * unavailable.
 */
export function useTakeBack(projectId: string, { kind, id }: Pick<WorkObject, 'kind' | 'id'>): FindWayBack {
  const { localOnly } = useOfflineData();
  return useCallback(
    (spliceId, waitingOperationId) => {
      if (waitingOperationId !== undefined)
        return queuedOperationPath('queue', projectId, waitingOperationId);
      const section = kind === 'Pop' ? 'splice-plan' : 'splice-map';
      const plan = `${objectPath(projectId, kind, id)}/${section}?onlineDetails=1`;
      return localOnly ? undefined : `${plan}#${spliceId}`;
    },
    [projectId, kind, id, localOnly],
  );
}
