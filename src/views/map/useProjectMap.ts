import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { useOfflineAwareQuery } from '../../offline/hooks/useOfflineAwareQuery.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { findStoredPackage } from '../../offline/packages/findStoredPackage.ts';
import { layOverFetched } from './layOverFetched.ts';
import { mapModelFromPackage } from './mapModelFromPackage.ts';
import { mapQuery } from './mapQuery.ts';

/**
 * Returns a project's map from the server. While the server can't be used, the device's objects update the last
 * fetched map; if there is no such map, only they are shown. Without a stored package, nothing is shown then, since
 * the user may have lost access to the project.
 */
export function useProjectMap(projectId: string) {
  const offline = useOfflineData();
  const { localOnly } = offline;
  const stored = findStoredPackage(offline, projectId);
  const query = useOfflineAwareQuery(
    mapQuery(projectId),
    () => stored && mapModelFromPackage(stored),
    projectId !== '',
  );
  const current = useShownRecord(query);
  // Sends no request: it only reads what the query above has fetched.
  const fetched = useShownRecord(useQuery({ ...mapQuery(projectId), enabled: false }));
  const kept = localOnly ? fetched : undefined;
  const map = useMemo(() => (kept && current ? layOverFetched(kept, current) : current), [kept, current]);

  const preparation = localOnly && !kept ? stored?.preparation : undefined;
  return {
    map,
    query,
    /** Number of objects in the project. Undefined if the map shows all of them. */
    wholeCount: preparation?.complete ? undefined : preparation?.totalObjects,
  };
}
