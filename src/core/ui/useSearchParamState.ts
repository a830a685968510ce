import { useLocation } from 'react-router';
import { useListQuery } from './useListQuery.ts';
import { useOptimisticParam } from './useOptimisticParam.ts';

/**
 * A setting of a list, stored in the address, so that reload, Back and copied links restore it. Changing any
 * setting except "page" returns to page 1. Numbers are integers from 1. Back only undoes changes made 'as a step'.
 */
export function useSearchParamState(
  name: string,
  defaultValue: number,
): readonly [number, (value: number) => void];
export function useSearchParamState(
  name: string,
  defaultValue?: string,
  how?: 'in place' | 'as a step',
): readonly [string, (value: string) => void];
export function useSearchParamState(
  name: string,
  defaultValue: string | number = '',
  how: 'in place' | 'as a step' = 'in place',
): readonly [string | number, (value: never) => void] {
  const { search } = useLocation();
  const [query, changeQuery] = useListQuery();
  const [text, setText] = useOptimisticParam(new URLSearchParams(search).get(name));

  function setValue(value: string | number) {
    setText(String(value));
    changeQuery(
      (settings) => {
        settings.set(name, String(value));
        if (name !== 'page') settings.set('page', '1');
      },
      { replace: how === 'in place', preventScrollReset: true },
    );
  }

  return [
    // The page number changes immediately with a new search, not only with the address. Otherwise a request would
    // be sent for page 5 of a result that has one page.
    typeof defaultValue === 'number' ? readCount(query.get(name), defaultValue) : (text ?? defaultValue),
    setValue,
  ];
}

function readCount(text: string | null, defaultValue: number): number {
  const value = Number(text);
  return Number.isSafeInteger(value) && value > 0 ? value : defaultValue;
}
