import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { refreshPhotoQueries } from '../core/api/refreshQueries.ts';
import type { QueuedOperation } from '../offline/offlineTypes.ts';

const BURST_MS = 100;

/** Refetches the server's photos after this device has delivered a photo or a removal. */
export function useRefreshAfterDelivery(
  projectId: string,
  operations: readonly QueuedOperation[] | undefined,
): void {
  const queryClient = useQueryClient();
  const known = useRef<Deliveries>(undefined);

  useEffect(() => {
    if (!operations) return;
    const timer = setTimeout(() => {
      const current = listDeliveries(operations);
      const hasNews = known.current !== undefined && hasArrival(known.current, current);
      known.current = current;
      if (hasNews) void refreshPhotoQueries(queryClient, projectId);
    }, BURST_MS);
    return () => clearTimeout(timer);
  }, [operations, projectId, queryClient]);
}

/** Whether each photo or removal has been delivered, by operation id. */
type Deliveries = ReadonlyMap<string, boolean>;

function listDeliveries(operations: readonly QueuedOperation[]): Deliveries {
  return new Map(
    operations
      .filter(({ wire }) => wire.operationType.startsWith('PHOTO_'))
      .map(({ wire, syncStatus }) => [wire.operationId, syncStatus === 'SYNCED']),
  );
}

/**
 * Whether anything was delivered since `before`. An operation that has disappeared counts as delivered: a full
 * device deletes a photo's operation on delivery, and undelivered operations are never deleted.
 */
function hasArrival(before: Deliveries, now: Deliveries): boolean {
  const isNew = ([id, hasArrived]: [string, boolean]) => hasArrived && !before.get(id);
  const isGone = ([id, hadArrived]: [string, boolean]) => !hadArrived && !now.has(id);
  return [...now].some(isNew) || [...before].some(isGone);
}
