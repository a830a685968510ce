/**
 * Whether a stored time of day has yet to come. One further ahead than it can ever have been set was written before
 * the device's clock was put back, and counts as past: else it would hold work back for as long as the clock moved.
 */
export function isStillAhead(time: number, now: number, longestWait: number): boolean {
  return time > now && time <= now + longestWait;
}
