import { type Location, useLocation, useNavigate } from 'react-router';
import { useTextAheadOfAddress } from './useTextAheadOfAddress.ts';

// Two settings changed in one turn both start from the address last drawn; the second must not undo the first.
const writtenQueries = new WeakMap<Location, URLSearchParams>();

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
  const location = useLocation();
  const navigate = useNavigate();
  const [text, setText] = useTextAheadOfAddress(new URLSearchParams(location.search).get(name));

  function setValue(value: string | number) {
    const query = new URLSearchParams(writtenQueries.get(location) ?? location.search);
    query.set(name, String(value));
    if (name !== 'page') query.set('page', '1');
    writtenQueries.set(location, query);
    setText(String(value));
    navigate({ search: query.toString() }, { replace: how === 'in place', preventScrollReset: true });
  }

  return [
    typeof defaultValue === 'number' ? readCount(text, defaultValue) : (text ?? defaultValue),
    setValue,
  ];
}

function readCount(text: string | null, defaultValue: number): number {
  const value = Number(text);
  return Number.isSafeInteger(value) && value > 0 ? value : defaultValue;
}
