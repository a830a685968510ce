import { createContext, useContext } from 'react';
import type { ImportSession } from '../../core/contracts/projectImports.ts';

export type Outcome<Answer> =
  | { readonly isDone: true; readonly answer: Answer }
  | {
      readonly isDone: false;
      readonly error: unknown;
      /** The import as it was read after an outdated or unanswered write; that one may have been carried out. */
      readonly session?: ImportSession;
    };

/** The way on which every panel checks and corrects the import: one after the other. */
export interface Corrector {
  /** Something else of the import is being written or checked. */
  readonly isBusy: boolean;
  /** Tells how it ended, for the panel to show a failure in its own place; nothing when it wasn't sent at all. */
  readonly correct: <Answer>(send: () => Promise<Answer>) => Promise<Outcome<Answer> | undefined>;
}

/** Outside the wizard everything is sent at once. */
export const CorrectorContext = createContext<Corrector>({
  isBusy: false,
  async correct(send) {
    try {
      return { isDone: true, answer: await send() };
    } catch (error) {
      return { isDone: false, error };
    }
  },
});

export function useCorrector(): Corrector {
  return useContext(CorrectorContext);
}
