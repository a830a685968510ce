import type { TurnPage } from './Pagination.tsx';
import { useListQuery } from './useListQuery.ts';
import { useSearchParamState } from './useSearchParamState.ts';

/** The current page of a list, stored in the address. Back returns to the previous page. */
export function useListPage(): readonly [number, TurnPage] {
  const [page] = useSearchParamState('page', 1);
  const [, changeQuery] = useListQuery();
  const turnTo: TurnPage = (next, how) => {
    const isInPlace = how === 'in place';
    changeQuery((query) => query.set('page', String(next)), {
      replace: isInPlace,
      preventScrollReset: isInPlace,
    });
  };
  return [page, turnTo];
}
