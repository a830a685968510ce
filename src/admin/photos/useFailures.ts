import { useState } from 'react';

export interface Failure {
  readonly action: string;
  readonly error: unknown;
  readonly at: number;
}

export interface Failures {
  readonly standing: readonly Failure[];
  readonly report: (action: string, error: unknown) => void;
  /** Call this when the action runs again. */
  readonly forget: (action: string) => void;
}

/** The errors of several actions that are shown in the same place. */
export function useFailures(): Failures {
  const [standing, setStanding] = useState<readonly Failure[]>([]);
  const without = (action: string) => (failures: readonly Failure[]) =>
    failures.filter((failure) => failure.action !== action);
  return {
    standing,
    report: (action, error) =>
      setStanding((failures) => [...without(action)(failures), { action, error, at: Date.now() }]),
    forget: (action) => setStanding(without(action)),
  };
}
