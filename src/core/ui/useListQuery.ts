import { useEffect } from 'react';
import { type Location, type NavigateOptions, useLocation, useNavigate } from 'react-router';

// The latest settings by location. The router updates the location with a delay, and changes made until then must
// not undo each other.
const setQueries = new WeakMap<Location, URLSearchParams>();

const LIST_STEP = { isListStep: true };

type ChangeQuery = (
  set: (query: URLSearchParams) => void,
  how: Pick<NavigateOptions, 'replace' | 'preventScrollReset'>,
) => URLSearchParams;

/** Returns the latest settings of a list in the address, and a function that changes some of them. */
export function useListQuery(): readonly [URLSearchParams, ChangeQuery] {
  const location = useLocation();
  const navigate = useNavigate();
  // Cleared, since Back may return to the same location.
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

/** Returns all lists on the screen to their first page, after a change of what they show. */
export function returnToPage1(settings: URLSearchParams): void {
  settings.set('page', '1');
  for (const name of [...settings.keys()]) if (name.endsWith('Page')) settings.delete(name);
}

/**
 * Whether the navigation only changed which rows of a list are shown, so that the screen and all typed text stay.
 */
export function isListStep({ state }: Location): boolean {
  return state?.isListStep === true;
}
