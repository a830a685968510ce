/** The time in milliseconds since 1970; handed in where a test sets it. */
export interface Clock {
  readonly now: () => number;
}

export const deviceClock: Clock = { now: () => Date.now() };
