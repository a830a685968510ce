import type { z } from 'zod';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import type { settleWrite } from '../../core/api/settleWrite.ts';

/** A write to an import, with all that it takes to learn how it ended. */
export interface ImportRequest<Answer> {
  readonly write: ServerWrite;
  /** Of the answer, and of what stands in for one that got lost. */
  readonly contract: z.ZodType<Answer>;
  /** In place of sending it as it is. */
  readonly settle?: typeof settleWrite;
  /** Nothing more is created before it is known what became of the one before. */
  readonly isCreation?: boolean;
}

/** What got no answer may turn out to be done after all: then `onDone` follows `onFailed`, and is late. */
export interface Ending<Answer> {
  readonly onDone: (answer: Answer, isLate: boolean) => unknown;
  readonly onFailed: (error: unknown) => void;
}
