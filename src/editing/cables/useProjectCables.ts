import { useQuery } from '@tanstack/react-query';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { KnownCable } from '../../core/display/cableTwins.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { findStoredPackage } from '../../offline/packages/findStoredPackage.ts';
import { cableListQuery } from './cableQueries.ts';

const none: readonly KnownCable[] = [];

/**
 * Returns all cables of a project, to name those that its records mention. Until the server's list has loaded,
 * these are the cables of the device's copy. Without either, the list is empty and only the marks in names are
 * missing.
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
