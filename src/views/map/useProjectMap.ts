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
 * Where a project's objects stand, from the server, or without it from the device. That may hold only a part of a large
 * project, so what was fetched stays in use when the signal drops, unless the project is out of the user's reach by now:
 * then there is no package either.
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
  // Asks for nothing: it only reads what the query above has brought.
  const fetched = useShownRecord(useQuery({ ...mapQuery(projectId), enabled: false }));
  const kept = localOnly ? fetched : undefined;
  const map = useMemo(() => (kept && current ? layOverFetched(kept, current) : current), [kept, current]);

  const preparation = localOnly && !kept ? stored?.preparation : undefined;
  return {
    map,
    query,
    /** How many objects the project has, where the map shows only those on the device. */
    wholeCount: preparation?.complete ? undefined : preparation?.totalObjects,
  };
}
