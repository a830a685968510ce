import { useLocation } from 'react-router';
import { useListQuery } from './useListQuery.ts';
import { useOptimisticParam } from './useOptimisticParam.ts';

/**
 * A list's setting kept in the address, where reload, Back and a copied link find it. Setting any but "page" leads back
 * to page 1. A number is a whole one from 1. Back undoes what is set "as a step".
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
    // The page follows another search at once, not only with the address: nobody asks for page 5 of what has one.
    typeof defaultValue === 'number' ? readCount(query.get(name), defaultValue) : (text ?? defaultValue),
    setValue,
  ];
}

function readCount(text: string | null, defaultValue: number): number {
  const value = Number(text);
  return Number.isSafeInteger(value) && value > 0 ? value : defaultValue;
}
