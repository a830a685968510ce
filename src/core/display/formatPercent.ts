/** "40 %", kept on one line. */
export function formatPercent(percent: number | null | undefined): string {
  return percent === null || percent === undefined ? '—' : `${percent}\u00a0%`;
}
