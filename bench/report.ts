/**
 * Prints a line with the name of a benchmark, its value and its limit. A value above the limit fails the run. `aim`
 * is the goal if the limit is looser for now: the benchmark's file then explains why.
 */
export function report(name: string, measured: number, atMost: number, aim?: number): void {
  const isMissed = !(measured <= atMost);
  console.log(
    `${name.padEnd(56)} ${measured.toFixed(2).padStart(6)}   at most ${atMost}${aim ? `, goal ${aim}` : ''}${isMissed ? '   MISSED' : ''}`,
  );
  if (isMissed) process.exitCode = 1;
}

/**
 * Reports the median of `measured` as a ratio to the median of `reference`. Callers measure both alternately, so
 * that a slow or busy machine affects both.
 */
export function reportRatio(
  name: string,
  measured: readonly number[],
  reference: readonly number[],
  atMost: number,
  aim?: number,
): void {
  const [ours, least] = [medianOf(measured), medianOf(reference)];
  if (process.env.DETAILS) {
    console.log(`  ${ours.toFixed(1)} ms to ${least.toFixed(1)} ms: ${measured.map(Math.round).join(' ')}`);
  }
  report(name, ours / least, atMost, aim);
}

function medianOf(values: readonly number[]): number {
  const sorted = values.toSorted((a, b) => a - b);
  return sorted[Math.ceil(sorted.length / 2) - 1] ?? Number.NaN;
}
