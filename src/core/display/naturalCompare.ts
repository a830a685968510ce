let collator: Intl.Collator | undefined;

/** Sorts labels as people count: "KVz 2" before "KVz 10". */
export function naturalCompare(a: string, b: string): number {
  // Created on first use, since that takes some milliseconds of the application's start.
  collator ??= new Intl.Collator('en', { numeric: true });
  return collator.compare(a, b);
}

interface Named {
  readonly id: string;
  readonly name?: string | undefined;
}

/** Sorts records by name, then by id, so that the order doesn't depend on whether the server or the device lists them. */
export function compareNames(a: Named, b: Named): number {
  return naturalCompare(a.name ?? '', b.name ?? '') || naturalCompare(a.id, b.id);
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
