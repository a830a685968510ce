import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { ImportEntry } from '../../core/contracts/importEntries.ts';

/** Where the server keeps a recognition run. */
export function analysisPath(projectId: string, runId: string): ApiPath {
  return apiPath`/projects/${projectId}/analyses/${runId}`;
}

/** An entry as it stands now, whatever list it was found in. */
export function entryQuery(projectId: string, { revisionId, id }: Pick<ImportEntry, 'id' | 'revisionId'>) {
  const path = apiPath`/projects/${projectId}/import-drafts/${revisionId}/entries/${id}`;
  return readQuery(queryKeys.importEntries(projectId, path), path, ImportEntry);
}
