import { useEffect, useState } from 'react';
import { type ApiPath, withQuery } from '../../core/api/apiPath.ts';
import { toPlainText } from '../../core/contracts/toPlainText.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';

const REST_MS = 300;

export type ListFilter = ReturnType<typeof useListFilter>;

/** Search, order and page of a list, all in the address; `path` is what to ask the server for. */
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

/** The path, but while somebody types the one before. */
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
