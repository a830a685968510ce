import { useEffect, useRef } from 'react';
import { useLocation } from 'react-router';
import type { ListQuery } from '../../core/ui/PagedList.tsx';
import { PAGE_SIZE } from '../../core/ui/Pagination.tsx';

/** Turns the pages until the splice from the address's hash is found. After that, the user can turn them freely. */
export function useAskedPage(
  { data, isPlaceholderData = false }: Pick<ListQuery<{ readonly id: string }>, 'data' | 'isPlaceholderData'>,
  page: number,
  turnTo: (page: number) => void,
): void {
  const askedId = useLocation().hash.slice(1);
  const isSought = useRef(askedId !== '');
  useEffect(() => {
    if (!isSought.current || !data || isPlaceholderData) return;
    const isHere = data.items.some(({ id }) => id === askedId);
    const hasMore = page * PAGE_SIZE < data.total;
    if (isHere || !hasMore) isSought.current = false;
    // If no page contains the splice, its plan has been replaced since. In this case, returns to the first page.
    if (!isHere) turnTo(hasMore ? page + 1 : 1);
  }, [askedId, data, isPlaceholderData, page, turnTo]);
}
