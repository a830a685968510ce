import type { Crew } from '../createCrew.ts';

/** A failure that can occur during field work. */
export interface Fault {
  readonly moment: string;
  readonly fault: string;
  /**
   * Causes the failure and checks its outcome. Afterwards, `crewTest.ts` checks that no operation was lost or
   * duplicated.
   */
  readonly play: (crew: Crew) => Promise<void>;
}

export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
