import type { OfflineClock } from '../../src/offline/offlineTypes.ts';

export interface AdjustableClock extends OfflineClock {
  /** Advances both the time of day and the monotonic time. Timers that became due in the meantime fire now. */
  readonly letPass: (milliseconds: number) => void;
  /** Moves only the time of day, forwards or (if negative) backwards, as a user does in the settings. */
  readonly setTimeOfDay: (milliseconds: number) => void;
}

interface Timer {
  readonly dueAt: number;
  readonly action: () => void;
}

/** Creates a clock that can be adjusted. At first it is `ahead` milliseconds ahead of the real time. */
export function createAdjustableClock(ahead = 0): AdjustableClock {
  let passed = ahead;
  let shift = 0;
  const timers = new Map<Timer, ReturnType<typeof setTimeout>>();
  const monotonic = () => performance.now() + passed;

  function stop(timer: Timer): void {
    clearTimeout(timers.get(timer));
    timers.delete(timer);
  }

  function wait(timer: Timer): void {
    const left = Math.max(0, timer.dueAt - monotonic());
    const fire = () => {
      stop(timer);
      timer.action();
    };
    timers.set(timer, setTimeout(fire, left));
  }

  return {
    now: () => Date.now() + passed + shift,
    monotonic,
    startTimer: (milliseconds, action) => {
      const timer = { dueAt: monotonic() + milliseconds, action };
      wait(timer);
      return () => stop(timer);
    },
    letPass: (milliseconds) => {
      passed += milliseconds;
      for (const timer of [...timers.keys()].sort((a, b) => a.dueAt - b.dueAt)) {
        clearTimeout(timers.get(timer));
        wait(timer);
      }
    },
    setTimeOfDay: (milliseconds) => {
      shift += milliseconds;
    },
  };
}
