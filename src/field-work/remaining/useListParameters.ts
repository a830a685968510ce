import { useState } from 'react';
import { useLocation, useNavigate } from 'react-router';

/**
 * The settings of a list as the address has them, to be changed while one types: the address follows a moment later, and
 * its own echo never undoes a letter. A change leads back to page 1; an empty value leaves the address.
 */
export function useListParameters() {
  const { search } = useLocation();
  const navigate = useNavigate();
  const [state, setState] = useState<ListParameters>({ address: search, query: search, sent: [] });
  const current = state.address === search ? state : followAddress(state, search);
  if (current !== state) setState(current);

  return {
    parameters: new URLSearchParams(current.query),
    change(values: Readonly<Record<string, string>>) {
      const query = changeQuery(current.query, values);
      setState({ ...current, query, sent: [...current.sent, query] });
      navigate({ search: query }, { replace: true, preventScrollReset: true });
    },
  };
}

interface ListParameters {
  /** As last seen. */
  readonly address: string;
  readonly query: string;
  /** What the address has been sent and doesn't show yet. */
  readonly sent: readonly string[];
}

function followAddress({ query, sent }: ListParameters, address: string): ListParameters {
  const echoed = sent.indexOf(address);
  return echoed < 0
    ? { address, query: address, sent: [] }
    : { address, query, sent: sent.slice(echoed + 1) };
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
