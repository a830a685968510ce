import { useRef, useState } from 'react';

interface Run<Outcome> {
  readonly isRunning: boolean;
  readonly outcome?: Outcome;
  readonly error?: unknown;
}

/** Does one thing at a time, and tells how the last run ended until the next begins. Nothing is read anew after it. */
export function useSingleRun<Outcome>(work: () => Promise<Outcome>) {
  const [run, setRun] = useState<Run<Outcome>>({ isRunning: false });
  const isRunning = useRef(false);

  async function start(): Promise<void> {
    if (isRunning.current) return;
    isRunning.current = true;
    setRun({ isRunning: true });
    try {
      setRun({ isRunning: false, outcome: await work() });
    } catch (error) {
      setRun({ isRunning: false, error });
    } finally {
      isRunning.current = false;
    }
  }
  return { ...run, start };
}
