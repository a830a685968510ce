import type { TurnPage } from './Pagination.tsx';
import { useListQuery } from './useListQuery.ts';
import { useSearchParamState } from './useSearchParamState.ts';

/** The page of a list in the address. Turning a page is a step that Back undoes. */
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
