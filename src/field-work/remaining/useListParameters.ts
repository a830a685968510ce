import { useLocation, useNavigate } from 'react-router';
import { useTextAheadOfAddress } from '../../core/ui/useTextAheadOfAddress.ts';

/** All settings of a list, as the address has them. A change leads back to page 1; an empty value leaves the address. */
export function useListParameters() {
  const [query, setQuery] = useTextAheadOfAddress(useLocation().search);
  const navigate = useNavigate();

  return {
    parameters: new URLSearchParams(query),
    change(values: Readonly<Record<string, string>>) {
      const changed = changeQuery(query, values);
      setQuery(changed);
      navigate({ search: changed }, { replace: true, preventScrollReset: true });
    },
  };
}

function changeQuery(query: string, values: Readonly<Record<string, string>>): string {
  const parameters = new URLSearchParams(query);
  parameters.set('page', '1');
  for (const [name, value] of Object.entries(values)) {
    if (value === '') parameters.delete(name);
    else parameters.set(name, value);
  }
  return `?${parameters}`;
}
