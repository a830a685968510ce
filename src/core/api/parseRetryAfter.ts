const SHORTEST_WAIT_MS = 5_000;
const LONGEST_WAIT_MS = 600_000;

/**
 * Returns the delay from a "Retry-After" header, which contains seconds or a future date; `defaultMs` if it has
 * neither.
 */
export function parseRetryAfter(value: string | null | undefined, defaultMs = 15_000): number {
  const text = value?.trim();
  if (!text) return defaultMs;
  const seconds = Number(text);
  if (Number.isFinite(seconds) && seconds > 0) return clampWait(Math.ceil(seconds * 1000));
  const untilDateMs = Number.isNaN(seconds) ? Date.parse(text) - Date.now() : 0;
  return untilDateMs > 0 ? clampWait(untilDateMs) : defaultMs;
}

function clampWait(milliseconds: number): number {
  return Math.min(LONGEST_WAIT_MS, Math.max(SHORTEST_WAIT_MS, milliseconds));
}
