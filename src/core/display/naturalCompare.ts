let collator: Intl.Collator | undefined;

/** Compares labels so that numbers in them count by value: "KVz 2" comes before "KVz 10". */
export function naturalCompare(a: string, b: string): number {
  // Lazy, since creating a collator would delay the start of the app by several milliseconds.
  collator ??= new Intl.Collator('en', { numeric: true });
  return collator.compare(a, b);
}

interface Named {
  readonly id: string;
  readonly name?: string | undefined;
}

/** Compares records by name, then by id, so that lists of the server and of the device have the same order. */
export function compareNames(a: Named, b: Named): number {
  return naturalCompare(a.name ?? '', b.name ?? '') || naturalCompare(a.id, b.id);
}

/** Compares numbers in ascending order. Missing numbers come last. */
export function compareNumbers(a: number | null | undefined, b: number | null | undefined): -1 | 0 | 1 {
  const [left, right] = [orInfinity(a), orInfinity(b)];
  if (left === right) return 0;
  return left < right ? -1 : 1;
}

function orInfinity(value: number | null | undefined): number {
  return typeof value === 'number' && Number.isFinite(value) ? value : Number.POSITIVE_INFINITY;
}
