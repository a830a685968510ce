import { useEffect, useState } from 'react';
import { type ApiPath, withQuery } from '../../core/api/apiPath.ts';
import { toPlainText } from '../../core/contracts/toPlainText.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';

const REST_MS = 300;

export type ListFilter = ReturnType<typeof useListFilter>;

/** The search, sorting and page of a list, stored in the address. `path` requests the matching entries. */
export function useListFilter(list: ApiPath, firstSort: string) {
  const [page, setPage] = useSearchParamState('page', 1);
  const [search, setSearch] = useSearchParamState('search');
  const [sort, setSort] = useSearchParamState('sort', firstSort);
  const [order, setOrder] = useSearchParamState('order', 'asc');
  const [status] = useSearchParamState('status');
  const path = withQuery(list, {
    page,
    search: toPlainText(search),
    sort,
    order,
    status: status || undefined,
  });
  return {
    ...{ page, setPage, search, setSearch, sort, setSort, order, setOrder },
    path: useRested(path, search),
  };
}

/** Debounces the path while the user is typing. */
function useRested(path: ApiPath, search: string): ApiPath {
  const [rested, setRested] = useState({ path, search });
  const isTyping = rested.search !== search;
  if (!isTyping && rested.path !== path) setRested({ path, search });
  useEffect(() => {
    if (!isTyping) return undefined;
    const timer = setTimeout(() => setRested({ path, search }), REST_MS);
    return () => clearTimeout(timer);
  }, [isTyping, path, search]);
  return rested.path;
}
