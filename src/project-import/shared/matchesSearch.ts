import { toSearchText } from '../../core/display/toSearchText.ts';

/** Whether one of an entry's values contains the search text. An empty search matches every entry. */
export function matchesSearch(
  search: string,
  ...values: readonly (string | number | boolean | null | undefined)[]
): boolean {
  const wanted = toSearchText(search).trim();
  return (
    wanted === '' || values.some((value) => value != null && toSearchText(String(value)).includes(wanted))
  );
}
