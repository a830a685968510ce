/** The current time, in milliseconds since 1970. Passed in as a dependency, so that tests can set it. */
export interface Clock {
  readonly now: () => number;
}

export const deviceClock: Clock = { now: () => Date.now() };
