import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { pageOf } from '../../core/contracts/fields.ts';
import { Schacht } from '../../core/contracts/schacht.ts';

const SchachtPage = pageOf(Schacht);

/** One page of a project's manholes. `path` contains the search, the sorting and the page. */
export function schachtListQuery(projectId: string, path: ApiPath) {
  return readQuery(queryKeys.schachts(projectId, path), path, SchachtPage);
}

export function schachtQuery(projectId: string, schachtId: string) {
  return readQuery(
    queryKeys.schacht(projectId, schachtId),
    apiPath`/projects/${projectId}/schachts/${schachtId}`,
    Schacht,
  );
}
