import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import type { QueuedOperation } from '../offline/offlineTypes.ts';

const BURST_MS = 100;

/** Asks for the server's photos anew whenever a photo or a removal of this device has arrived there. */
export function useRefreshAfterDelivery(
  projectId: string,
  operations: readonly QueuedOperation[] | undefined,
): void {
  const queryClient = useQueryClient();
  const delivered = operations && listDelivered(operations);
  const known = useRef<string>(undefined);

  useEffect(() => {
    if (delivered === undefined || delivered === known.current) return;
    const timer = setTimeout(() => {
      const isFirstReading = known.current === undefined;
      known.current = delivered;
      if (!isFirstReading) void queryClient.invalidateQueries({ queryKey: ['photos', projectId] });
    }, BURST_MS);
    return () => clearTimeout(timer);
  }, [delivered, projectId, queryClient]);
}

function listDelivered(operations: readonly QueuedOperation[]): string {
  return operations
    .filter(({ wire, syncStatus }) => wire.operationType.startsWith('PHOTO_') && syncStatus === 'SYNCED')
    .map(({ wire }) => wire.operationId)
    .join();
}
