import { queryOptions } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { collectFirstPages } from '../../core/api/collectAllPages.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAnswerForQuery } from '../../core/api/readAnswerForQuery.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { CableConnectionWithDrum } from '../../core/contracts/cables.ts';
import type { Muffe } from '../../core/contracts/muffe.ts';

const MOST_PAGES = 20;

/** The first cables that end at a closure, and the total number of its cables. */
export function muffeCablesQuery({ projectId, id }: Pick<Muffe, 'projectId' | 'id'>) {
  const path = apiPath`/projects/${projectId}/cables?muffeId=${id}`;
  return queryOptions({
    queryKey: queryKeys.reziz('muffeChecklistCables', projectId, id),
    queryFn: async (query) => {
      const { rows, total } = await collectFirstPages(path, 'items', MOST_PAGES, (page) =>
        apiFetch(page, query),
      );
      return { cables: readAnswerForQuery(query, CableConnectionWithDrum.array(), rows), total };
    },
  });
}
