import { useSearchParams } from 'react-router';
import type { TurnPage } from './Pagination.tsx';
import { useSearchParamState } from './useSearchParamState.ts';

/** The page of a list in the address. Turning a page is a step that Back undoes. */
export function useListPage(): readonly [number, TurnPage] {
  const [page] = useSearchParamState('page', 1);
  const [, setParameters] = useSearchParams();
  const turnTo: TurnPage = (next, how) =>
    setParameters(
      (current) => {
        const parameters = new URLSearchParams(current);
        parameters.set('page', String(next));
        return parameters;
      },
      { replace: how === 'in place' },
    );
  return [page, turnTo];
}
