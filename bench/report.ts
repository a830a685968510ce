/** One line a measure: its name, what was measured, what to reach. A miss fails the run. */
export function report(name: string, measured: number, atMost: number): void {
  const isMissed = !(measured <= atMost);
  console.log(
    `${name.padEnd(56)} ${measured.toFixed(2).padStart(6)}   at most ${atMost}${isMissed ? '   MISSED' : ''}`,
  );
  if (isMissed) process.exitCode = 1;
}

export function medianOf(values: readonly number[]): number {
  return limitOf(values, 0.5);
}

/** What this share of the values stays within. */
export function limitOf(values: readonly number[], share: number): number {
  const sorted = values.toSorted((a, b) => a - b);
  return sorted[Math.ceil(share * sorted.length) - 1] ?? Number.NaN;
}
