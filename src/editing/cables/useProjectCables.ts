import { useQuery } from '@tanstack/react-query';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { KnownCable } from '../../core/display/cableTwins.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { findStoredPackage } from '../../offline/packages/findStoredPackage.ts';
import { cableListQuery } from './cableQueries.ts';

const none: readonly KnownCable[] = [];

/**
 * All cables of a project, to name those that its records mention. Only a mark hangs on them: the device's copy does until
 * the server's list is there, and without either there are none.
 */
export function useProjectCables(projectId: string, isNeeded = true): readonly KnownCable[] {
  const offline = useOfflineData();
  const { data } = useQuery({
    ...cableListQuery(projectId),
    enabled: isNeeded && projectId !== '' && !offline.localOnly,
    refetchInterval: repeatAfterFailure,
  });
  return data ?? findStoredPackage(offline, projectId)?.cables ?? none;
}
