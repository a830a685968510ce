import { type ApiPath, apiPath } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readQuery } from '../core/api/readQuery.ts';
import { TechnicalChange, TechnicalChangePage } from '../core/contracts/technicalChanges.ts';

export function technicalChangesQuery(projectId: string, page: number) {
  return readQuery(
    queryKeys.technicalChanges(projectId, page),
    apiPath`/projects/${projectId}/technical-changes?page=${page}`,
    TechnicalChangePage,
  );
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
