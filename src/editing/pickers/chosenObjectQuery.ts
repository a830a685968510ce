import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery, repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { SearchedKind } from '../../core/contracts/objectSearch.ts';

const Chosen = z.object({ selected: z.object({ label: z.string() }).nullish() });

/** The name of an object of which only the id is known. */
export function chosenObjectQuery(projectId: string, kind: SearchedKind, id: string) {
  return {
    ...readQuery(
      queryKeys.chosenObject(projectId, kind, id),
      apiPath`/projects/${projectId}/object-search/${kind}?selectedId=${id}`,
      Chosen,
    ),
    enabled: id !== '',
    refetchInterval: repeatAfterFailure,
  };
}
