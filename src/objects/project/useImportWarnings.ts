import { useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery, repeatAfterFailure } from '../../core/api/readQuery.ts';
import { ImportWarning } from '../../core/contracts/projects.ts';

const ImportWarnings = z
  .object({ warnings: z.array(ImportWarning).default([]) })
  .transform(({ warnings }) => warnings);

/** The warnings of a project's import, all or those of one cabinet. */
export function useImportWarnings(projectId: string, kvzNumber?: string, enabled = true) {
  return useQuery({
    ...readQuery(
      queryKeys.importWarnings(projectId, kvzNumber),
      withQuery(apiPath`/projects/${projectId}/import-warnings`, { kvzNumber }),
      ImportWarnings,
      { lists: ['warnings'] },
    ),
    enabled,
    staleTime: 60_000,
    retry: false,
    refetchInterval: repeatAfterFailure,
  });
}
