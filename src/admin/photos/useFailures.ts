import { useState } from 'react';

export interface Failure {
  readonly action: string;
  readonly error: unknown;
  readonly at: number;
}

export interface Failures {
  readonly standing: readonly Failure[];
  readonly report: (action: string, error: unknown) => void;
  /** When the action runs again. */
  readonly forget: (action: string) => void;
}

/** The failures of several actions that share one place to be told in. */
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
