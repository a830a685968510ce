import { useRetainedIds } from './useRetainedIds.ts';

/**
 * Returns the rows of a list with their current data, including rows that have dropped out since the list was
 * opened or `list` changed. Rows stay in place, and new ones are added at the end.
 */
export function useRetainedRows<Row extends { readonly id: string }>(
  all: readonly Row[],
  belonging: readonly Row[],
  list: string,
): readonly Row[] {
  const retainedIds = useRetainedIds(
    belonging.map(({ id }) => id),
    list,
  );
  const rowById = new Map(all.map((row) => [row.id, row]));
  return [...retainedIds].flatMap((id) => rowById.get(id) ?? []);
}
