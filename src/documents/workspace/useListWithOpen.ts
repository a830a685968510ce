import { useState } from 'react';
import type { ListQuery } from '../../core/ui/PagedList.tsx';

/**
 * A page of a list that always includes the open row. Saving the row's form can remove it from the filtered list,
 * but the row stays in place, with its form, until it is closed.
 */
export function useListWithOpen<Row extends { readonly id: string }>(
  query: ListQuery<Row>,
  open: Row | undefined,
): ListQuery<Row> {
  const { data, error, isFetching, isPlaceholderData = false, refetch } = query;
  const [place, setPlace] = useState(0);
  const rows = data?.items ?? [];
  const index = rows.findIndex(({ id }) => id === open?.id);
  if (!open) return query;
  if (index >= 0) {
    if (index !== place) setPlace(index);
    return query;
  }
  const items = rows.toSpliced(place, 0, open);
  const total = Math.max(data?.total ?? 0, items.length);
  return { data: { items, total }, error, isFetching, isPlaceholderData, refetch };
}
