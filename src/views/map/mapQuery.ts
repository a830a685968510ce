import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { MapModel } from '../../core/contracts/mapModel.ts';

/** Where all objects of a project stand. */
export function mapQuery(projectId: string) {
  return readQuery(queryKeys.map(projectId), apiPath`/projects/${projectId}/map`, MapModel);
}
