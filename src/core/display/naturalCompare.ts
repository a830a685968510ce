const collator = new Intl.Collator('en', { numeric: true });

/** Sorts labels as people count: "KVz 2" before "KVz 10". */
export function naturalCompare(a: string, b: string): number {
  return collator.compare(a, b);
}

/** Sorts numbers upwards, missing ones last. */
export function compareNumbers(a: number | null | undefined, b: number | null | undefined): -1 | 0 | 1 {
  const [left, right] = [orInfinity(a), orInfinity(b)];
  if (left === right) return 0;
  return left < right ? -1 : 1;
}

function orInfinity(value: number | null | undefined): number {
  return typeof value === 'number' && Number.isFinite(value) ? value : Number.POSITIVE_INFINITY;
}
