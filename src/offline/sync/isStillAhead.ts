/**
 * Whether a stored time is in the future. A time later than `longestWait` allows was written before the device's
 * clock was set back, and counts as past: otherwise it would block work until the clock has caught up.
 */
export function isStillAhead(time: number, now: number, longestWait: number): boolean {
  return time > now && time <= now + longestWait;
}
