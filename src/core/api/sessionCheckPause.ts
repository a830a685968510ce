const SOON_MS = 10_000;
const NORMAL_MS = 60_000;
/** The number of checks at the short interval: together, they take about five minutes. */
const MOST_SOON = 30;

/**
 * Returns the delay before the next session check. `silences` counts the consecutive checks without an answer:
 * usually a single answer was lost, so the first retry comes soon. During a long outage, checks are rare to save
 * battery.
 */
export function sessionCheckPause(silences: number): number {
  if (silences === 1) return 3_000;
  return silences > 0 && silences <= MOST_SOON ? SOON_MS : NORMAL_MS;
}
