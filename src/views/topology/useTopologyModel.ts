import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { findStoredPackage } from '../../offline/packages/findStoredPackage.ts';
import { keepNewer } from '../../offline/packages/mergePackages.ts';
import { buildTopologyModel } from './buildTopologyModel.ts';
import { topologyPackageQuery } from './loadTopologyPackage.ts';

/**
 * Returns a project's network from the server's package, or from the stored one until the server has answered. The
 * device may have only a part of the project, so a fetched package stays in use when the connection is lost.
 */
export function useTopologyModel(projectId: string) {
  const offline = useOfflineData();
  const { localOnly, ready, operations } = offline;
  const query = useQuery({ ...topologyPackageQuery(projectId), enabled: projectId !== '' && !localOnly });
  const fetched = useShownRecord(query);
  const stored = findStoredPackage(offline, projectId);

  // Stored objects that are newer replace the fetched ones: work that was delivered after the fetch is no longer in
  // the queue.
  const drawn = useMemo(() => (fetched ? keepNewer(stored, fetched.pkg) : stored), [fetched, stored]);
  const model = useMemo(
    () => drawn && buildTopologyModel(drawn, operations, fetched?.onlineEvsByPop),
    [drawn, operations, fetched],
  );
  const preparation = fetched ? undefined : stored?.preparation;
  return {
    model,
    /** How much of the project the drawing shows. Undefined if it is complete. */
    part: preparation?.complete ? undefined : preparation,
    isPending: localOnly ? !ready : query.isPending,
    /** The query for the server's package, if it has failed. */
    failure: localOnly || !query.error ? undefined : query,
  };
}
