import { useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { ImportWarning } from '../../core/contracts/projects.ts';

const ImportWarnings = z.object({ warnings: z.array(ImportWarning).default([]) });

/** The warnings of a project's import, all or those of one cabinet. */
export function useImportWarnings(projectId: string, kvzNumber?: string, enabled = true) {
  return useQuery({
    queryKey: queryKeys.importWarnings(projectId, kvzNumber),
    queryFn: async ({ signal }) => {
      const path = withQuery(apiPath`/projects/${projectId}/import-warnings`, { kvzNumber });
      return ImportWarnings.parse(await apiFetch(path, { signal })).warnings;
    },
    enabled,
    staleTime: 60_000,
    retry: false,
  });
}
