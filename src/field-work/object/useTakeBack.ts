import { useCallback } from 'react';
import type { WorkObject } from '../../core/contracts/work.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { queuedOperationPath } from '../../offline/queue/queuedOperationPath.ts';

/** Takes the splice, and the queue's entry that marks it as done or begun while that waits. */
export type FindWayBack = (spliceId: string, waitingOperationId: string | undefined) => string | undefined;

/**
 * Finds where a splice can be unmarked: in the queue while its entry is still on the device, afterwards in the plan, which
 * only the server has. Stays the same function while the server stays in or out of reach.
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
