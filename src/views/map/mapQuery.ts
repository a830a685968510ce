import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { MapModel } from '../../core/contracts/mapModel.ts';

/** Keeps the map in memory for the journey to the next site, where there may be no signal. */
const KEPT_MS = 60 * 60_000;

/** Fetches the objects of a project with their coordinates. */
export function mapQuery(projectId: string) {
  const query = readQuery(queryKeys.map(projectId), apiPath`/projects/${projectId}/map`, MapModel, {
    lists: ['objects'],
    timeoutMs: LONG_REQUEST_TIMEOUT_MS,
  });
  return { ...query, gcTime: KEPT_MS };
}
