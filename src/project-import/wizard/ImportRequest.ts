import type { z } from 'zod';
import type { settleOnce } from '../../core/api/joinRunning.ts';
import type { ServerWrite } from '../../core/api/serverWrite.ts';

/** A write to an import, with everything that is needed to find out its outcome. */
export interface ImportRequest<Answer> {
  readonly write: ServerWrite;
  /** The contract of the answer, and of the data that replaces a lost answer. */
  readonly contract: z.ZodType<Answer>;
  /** Sends the write instead of `settleOnce`. */
  readonly settle?: typeof settleOnce;
  /**
   * Whether the write creates something. It isn't sent if an earlier creation turns out to have succeeded after
   * all, since the user may only have repeated that one.
   */
  readonly isCreation?: boolean;
}

/**
 * Receives the outcome. If a write turns out to have succeeded although its answer was lost, `onDone` runs after
 * `onFailed`, with `isLate` set.
 */
export interface Ending<Answer> {
  readonly onDone: (answer: Answer, isLate: boolean) => unknown;
  readonly onFailed: (error: unknown) => void;
}
