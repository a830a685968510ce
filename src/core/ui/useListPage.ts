import { useSearchParams } from 'react-router';
import { useSearchParamState } from './useSearchParamState.ts';

/** The page of a list in the address. Turning a page is a step that Back undoes. */
export function useListPage(): readonly [number, (page: number) => void] {
  const [page] = useSearchParamState('page', 1);
  const [, setParameters] = useSearchParams();
  const turnTo = (next: number) =>
    setParameters((current) => {
      const parameters = new URLSearchParams(current);
      parameters.set('page', String(next));
      return parameters;
    });
  return [page, turnTo];
}
