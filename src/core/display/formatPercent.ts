/** Formats a percentage such as "40 %", with a space that doesn't break the line. */
export function formatPercent(percent: number | null | undefined): string {
  return percent === null || percent === undefined ? '—' : `${percent}\u00a0%`;
}
