/** Formats tube numbers of a main cable as ranges: "HK-Bd 1–3, 7". */
export function formatHkBdRanges(numbers: readonly number[]): string {
  if (numbers.length === 0) return '—';
  const runs: { readonly first: number; last: number }[] = [];
  for (const number of [...new Set(numbers)].sort((a, b) => a - b)) {
    const run = runs.at(-1);
    if (run?.last === number - 1) run.last = number;
    else runs.push({ first: number, last: number });
  }
  return `HK-Bd ${runs.map(({ first, last }) => (first === last ? first : `${first}–${last}`)).join(', ')}`;
}
