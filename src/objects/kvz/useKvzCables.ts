import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { CableConnectionWithDrum } from '../../core/contracts/cables.ts';
import { pageOf } from '../../core/contracts/fields.ts';
import { useCurrentCables } from '../../editing/cables/useCurrentCables.ts';
import { useRemovedRows } from '../../editing/forms/useRemovedRows.ts';

const CablePage = pageOf(CableConnectionWithDrum);

export interface KvzCablesProps {
  readonly projectId: string;
  readonly kvzId: string;
}

/**
 * One page of the cables that end at a cabinet. While the screen contains unsaved input, a cable stays on the page even
 * if the office has moved it to another cabinet. Otherwise, a refused marker would disappear together with its error.
 */
export function useKvzCables({ projectId, kvzId }: KvzCablesProps, page: number) {
  const query = useQuery({
    ...readQuery(
      queryKeys.reziz('kvzCables', kvzId, page),
      apiPath`/projects/${projectId}/cables?kvzId=${kvzId}&page=${page}`,
      CablePage,
    ),
    placeholderData: keepPreviousData,
  });
  const removed = useCurrentCables(useRemovedRows(`${kvzId} ${page}`, query));
  const { data } = query;
  const items = data && [...data.items, ...removed];
  return { ...query, data: items && { ...data, items, total: data.total || items.length } };
}
