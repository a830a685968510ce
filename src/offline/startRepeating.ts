import type { OfflineClock } from './offlineTypes.ts';

/** Runs an action again and again, the next time counted from the last. Gives the way to stop. */
export function startRepeating(clock: OfflineClock, milliseconds: number, action: () => void): () => void {
  let stop = clock.startTimer(milliseconds, next);

  function next(): void {
    stop = clock.startTimer(milliseconds, next);
    action();
  }

  return () => stop();
}
