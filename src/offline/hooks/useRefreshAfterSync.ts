import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { markStale, refreshQueryFamilies } from '../../core/api/refreshQueries.ts';
import { refreshTable } from '../../core/api/refreshTable.ts';
import { listenTo } from '../../core/platform/listenTo.ts';
import { networkStatus } from '../../core/platform/networkStatus.ts';
import { useOfflineLayer } from './useOfflineLayer.ts';

/** Refetches server data after a sync run that has delivered something. */
export function useRefreshAfterSync(localOnly: boolean): void {
  const layer = useOfflineLayer();
  const queryClient = useQueryClient();
  useEffect(() => {
    let wasSyncing = layer.getSyncState().syncing;
    return listenTo(layer.events, ['nrv:offline-change'], () => {
      const { syncing, lastSyncedCount } = layer.getSyncState();
      const hasDelivered = wasSyncing && !syncing && lastSyncedCount > 0;
      wasSyncing = syncing;
      if (!hasDelivered) return;
      // Screens that still show the device's data refetch the server's data when they switch to it.
      markStale(queryClient);
      if (localOnly || !networkStatus.isOnline()) return;
      void refreshQueryFamilies(queryClient, refreshTable.delivery);
    });
  }, [layer, queryClient, localOnly]);
}
