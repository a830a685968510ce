import type { Crew } from '../createCrew.ts';

/** One thing that can go wrong in field work. */
export interface Fault {
  readonly moment: string;
  readonly fault: string;
  /** Brings the fault about and tests what must hold afterwards. The books are checked after every case. */
  readonly play: (crew: Crew) => Promise<void>;
}

export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
