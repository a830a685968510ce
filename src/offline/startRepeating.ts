import type { OfflineClock } from './offlineTypes.ts';

/** Runs an action periodically, measured from start to start. Returns a function that stops it. */
export function startRepeating(clock: OfflineClock, milliseconds: number, action: () => void): () => void {
  let stop = clock.startTimer(milliseconds, next);

  function next(): void {
    stop = clock.startTimer(milliseconds, next);
    action();
  }

  return () => stop();
}
