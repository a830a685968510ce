import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { MapModel } from '../../core/contracts/mapModel.ts';

/** As long as the way to the next place may take, where there may be no signal. */
const KEPT_MS = 60 * 60_000;

/** Where all objects of a project stand. */
export function mapQuery(projectId: string) {
  const query = readQuery(queryKeys.map(projectId), apiPath`/projects/${projectId}/map`, MapModel, {
    lists: ['objects'],
    timeoutMs: LONG_REQUEST_TIMEOUT_MS,
  });
  return { ...query, gcTime: KEPT_MS };
}
