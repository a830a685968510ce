import { queryOptions } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { ImportDraftList } from '../../core/contracts/projectImports.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';

/** The company's imports. */
export const importDraftsQuery = queryOptions({
  queryKey: queryKeys.projectImports(),
  queryFn: ({ signal }) => listImportDrafts(signal),
});

export async function listImportDrafts(signal?: AbortSignal): Promise<ImportDraftList> {
  return readAnswer(ImportDraftList, await apiFetch(apiPath`/project-imports`, { signal }));
}
