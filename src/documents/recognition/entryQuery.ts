import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { ImportEntry } from '../../core/contracts/importEntries.ts';

/** The current state of an entry, whichever list it was found in. */
export function entryQuery(projectId: string, { revisionId, id }: Pick<ImportEntry, 'id' | 'revisionId'>) {
  const path = apiPath`/projects/${projectId}/import-drafts/${revisionId}/entries/${id}`;
  return readQuery(queryKeys.importEntries(projectId, path), path, ImportEntry);
}
