import { useLocation } from 'react-router';
import { useListQuery } from './useListQuery.ts';
import { useOptimisticParam } from './useOptimisticParam.ts';

/**
 * All settings of a list, stored in the address. A change returns to page 1. Empty values are removed from the
 * address.
 */
export function useListParameters() {
  const [query, setQuery] = useOptimisticParam(useLocation().search);
  const [, changeQuery] = useListQuery();

  return {
    parameters: new URLSearchParams(query),
    change(values: Readonly<Record<string, string>>) {
      const changed = changeQuery((settings) => setAll(settings, values), {
        replace: true,
        preventScrollReset: true,
      });
      setQuery(`?${changed}`);
    },
  };
}

function setAll(settings: URLSearchParams, values: Readonly<Record<string, string>>): void {
  settings.set('page', '1');
  for (const [name, value] of Object.entries(values)) {
    if (value === '') settings.delete(name);
    else settings.set(name, value);
  }
}
