import { useRetainedIds } from './useRetainedIds.ts';

/**
 * The rows that belong to a list, and those that did since it opened or became another one, as they are now. Each keeps its
 * place, and what comes later goes to the end.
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
