/**
 * One line a measure: its name, what was measured, what to reach. A miss fails the run. What hasn't come to its aim yet has a
 * limit that it holds, and says in its file what is in the way.
 */
export function report(name: string, measured: number, atMost: number, aim?: number): void {
  const isMissed = !(measured <= atMost);
  console.log(
    `${name.padEnd(56)} ${measured.toFixed(2).padStart(6)}   at most ${atMost}${aim ? `, to come to ${aim}` : ''}${isMissed ? '   MISSED' : ''}`,
  );
  if (isMissed) process.exitCode = 1;
}

/**
 * How many times as long as the reference something takes, by the medians. Both have taken turns, so that a slow or busy
 * machine slows both.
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
