import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { findStoredPackage } from '../../offline/packages/findStoredPackage.ts';
import { keepNewer } from '../../offline/packages/mergePackages.ts';
import { buildTopologyModel } from './buildTopologyModel.ts';
import { topologyPackageQuery } from './loadTopologyPackage.ts';

/**
 * A project's network from the server's package, or until that has come from the stored one. The device may hold only a
 * part of a large project, so what was fetched stays in use when the signal drops.
 */
export function useTopologyModel(projectId: string) {
  const offline = useOfflineData();
  const { localOnly, ready, operations } = offline;
  const query = useQuery({ ...topologyPackageQuery(projectId), enabled: projectId !== '' && !localOnly });
  const fetched = useShownRecord(query);
  const stored = findStoredPackage(offline, projectId);

  // Delivered work leaves the queue for the stored package, long before the project is fetched again.
  const drawn = useMemo(() => (fetched ? keepNewer(stored, fetched.pkg) : stored), [fetched, stored]);
  const model = useMemo(
    () => drawn && buildTopologyModel(drawn, operations, fetched?.onlineEvsByPop),
    [drawn, operations, fetched],
  );
  const preparation = fetched ? undefined : stored?.preparation;
  return {
    model,
    /** How much of the project the drawing shows, unless that is all. */
    part: preparation?.complete ? undefined : preparation,
    isPending: localOnly ? !ready : query.isPending,
    /** What stands in the way of the server's package. */
    failure: localOnly || !query.error ? undefined : query,
  };
}
