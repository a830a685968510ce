import { useEffect } from 'react';
import { type Location, type NavigateOptions, useLocation, useNavigate } from 'react-router';

// The router draws an address a moment after it was set. What is set until then must not undo it.
const setQueries = new WeakMap<Location, URLSearchParams>();

const LIST_STEP = { isListStep: true };

type ChangeQuery = (
  set: (query: URLSearchParams) => void,
  how: Pick<NavigateOptions, 'replace' | 'preventScrollReset'>,
) => URLSearchParams;

/** The settings of a list in the address, as they were last set, and the way to change some of them. */
export function useListQuery(): readonly [URLSearchParams, ChangeQuery] {
  const location = useLocation();
  const navigate = useNavigate();
  // Back may lead to the same one again.
  useEffect(() => () => void setQueries.delete(location), [location]);
  const readQuery = () => new URLSearchParams(setQueries.get(location) ?? location.search);

  const change: ChangeQuery = (set, how) => {
    const query = readQuery();
    set(query);
    setQueries.set(location, query);
    navigate({ search: query.toString() }, { ...how, state: LIST_STEP });
    return query;
  };
  return [readQuery(), change];
}

/** Whether only other rows of a list show there: its screen stays, and all that is typed on it. */
export function isListStep({ state }: Location): boolean {
  return state?.isListStep === true;
}
