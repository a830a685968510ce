import type { TurnPage } from './Pagination.tsx';
import { useListQuery } from './useListQuery.ts';

/**
 * The current page of a list, stored in the address. Back returns to the previous page. If a screen has several
 * such lists, `name` distinguishes them.
 */
export function useListPage(name: 'page' | `${string}Page` = 'page'): readonly [number, TurnPage] {
  const [query, changeQuery] = useListQuery();
  const page = Number(query.get(name));
  const turnTo: TurnPage = (next, how) => {
    const isInPlace = how === 'in place';
    changeQuery((settings) => settings.set(name, String(next)), {
      replace: isInPlace,
      // Only the main list, which has no name, starts at the top of the screen.
      preventScrollReset: isInPlace || name !== 'page',
    });
  };
  return [Number.isSafeInteger(page) && page > 0 ? page : 1, turnTo];
}
