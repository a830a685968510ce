import { useLocation } from 'react-router';
import { returnToPage1, useListQuery } from './useListQuery.ts';
import { useOptimisticParam } from './useOptimisticParam.ts';

type Filters<Name extends string> = Partial<Readonly<Record<Name, string>>>;

/**
 * The filters and the sorting of a list, stored in the address in the order in which they were set. A change returns
 * to page 1. Removing the last of them also removes the page, so that a reset leaves the plain address.
 */
export function useListFilters<Name extends string>(
  names: readonly Name[],
): readonly [Filters<Name>, (next: Filters<Name>) => void] {
  const [query, setQuery] = useOptimisticParam(useLocation().search);
  const [, changeQuery] = useListQuery();
  const filters: Partial<Record<Name, string>> = {};
  for (const [parameter, value] of new URLSearchParams(query)) {
    const name = names.find((known) => known === parameter);
    if (name && value !== '') filters[name] = value;
  }

  /** Replaces all filters. */
  function setFilters(next: Filters<Name>) {
    const changed = changeQuery(
      (settings) => {
        for (const name of names) {
          const value = next[name];
          if (value) settings.set(name, value);
          else settings.delete(name);
        }
        returnToPage1(settings);
        if (!names.some((name) => next[name])) settings.delete('page');
      },
      { replace: true, preventScrollReset: true },
    );
    setQuery(`${changed}` && `?${changed}`);
  }
  return [filters, setFilters];
}
