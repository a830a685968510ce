/** Writes whole numbers as ranges: "1–3, 7". */
export function listNumbers(numbers: readonly number[]): string {
  const ranges: { readonly first: number; last: number }[] = [];
  // Sorted input without duplicates can only extend the last range, so 7, 2, 1, 3, 2 becomes "1–3,
  // 7".
  for (const number of sortNumbers(numbers)) {
    const range = ranges.at(-1);
    if (range && number === range.last + 1) range.last = number;
    else ranges.push({ first: number, last: number });
  }
  return ranges.map(({ first, last }) => (first === last ? `${first}` : `${first}–${last}`)).join(', ');
}

/** Sorts numbers in ascending order, without duplicates. */
export function sortNumbers(numbers: readonly number[]): number[] {
  // Without the comparison numbers would be sorted as text, with 10 before 2.
  return [...new Set(numbers)].sort((a, b) => a - b);
}
