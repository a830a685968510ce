/** Whether one of an entry's values contains what was typed. An empty search finds everything. */
export function matchesSearch(
  search: string,
  ...values: readonly (string | number | boolean | null | undefined)[]
): boolean {
  const wanted = search.trim().toLocaleLowerCase();
  return (
    wanted === '' ||
    values.some((value) => value != null && String(value).toLocaleLowerCase().includes(wanted))
  );
}
