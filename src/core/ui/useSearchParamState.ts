import { useLocation } from 'react-router';
import { returnToPage1, useListQuery } from './useListQuery.ts';
import { useOptimisticParam } from './useOptimisticParam.ts';

/**
 * A setting of a list, stored in the address, so that reload, Back and copied links restore it. Changing it returns
 * to page 1. Back only undoes changes made 'as a step'.
 */
export function useSearchParamState(
  name: string,
  defaultValue = '',
  how: 'in place' | 'as a step' = 'in place',
): readonly [string, (value: string) => void] {
  const { search } = useLocation();
  const [, changeQuery] = useListQuery();
  const [text, setText] = useOptimisticParam(new URLSearchParams(search).get(name));

  function setValue(value: string) {
    setText(value);
    changeQuery(
      (settings) => {
        settings.set(name, value);
        returnToPage1(settings);
      },
      { replace: how === 'in place', preventScrollReset: true },
    );
  }
  return [text ?? defaultValue, setValue];
}
