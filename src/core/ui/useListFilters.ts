import { useListParameters } from './useListParameters.ts';

type Filters<Name extends string> = Partial<Readonly<Record<Name, string>>>;

/** The filters and the sorting of a list, stored in the address in the order in which they were set. */
export function useListFilters<Name extends string>(
  names: readonly Name[],
): readonly [Filters<Name>, (next: Filters<Name>) => void] {
  const { parameters, change } = useListParameters();
  const filters: Partial<Record<Name, string>> = {};
  for (const [parameter, value] of parameters) {
    const name = names.find((known) => known === parameter);
    if (name && value !== '') filters[name] = value;
  }
  const none = Object.fromEntries(names.map((name) => [name, '']));
  return [filters, (next) => change({ ...none, ...next })];
}
