import { type ApiPath, apiPath } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readAllQuery, readQuery } from '../core/api/readQuery.ts';
import { TechnicalChange } from '../core/contracts/technicalChanges.ts';

/** Fetches all technical changes of a project: the name of a changed cable can depend on each of them. */
export function technicalChangesQuery(projectId: string) {
  const path = apiPath`/projects/${projectId}/technical-changes`;
  return readAllQuery(queryKeys.technicalChanges(projectId), path, TechnicalChange);
}

export function technicalChangePath(projectId: string, changeId: string): ApiPath {
  return apiPath`/projects/${projectId}/technical-changes/${changeId}`;
}

export function technicalChangeQuery(projectId: string, changeId: string) {
  return readQuery(
    queryKeys.technicalChange(projectId, changeId),
    technicalChangePath(projectId, changeId),
    TechnicalChange,
  );
}
