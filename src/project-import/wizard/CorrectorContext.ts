import { createContext, useContext } from 'react';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import type { Ending, ImportRequest } from './ImportRequest.ts';

/** Checks and corrects the open import. All panels share it, so that only one request runs at a time. */
export interface Corrector {
  /** Whether a write or check of the import is in flight. */
  readonly isBusy: boolean;
  /** Whether no request is in flight and the import can still be changed. */
  readonly canCorrect: boolean;
  /**
   * Sends the request that `describe` returns. If an earlier change turns out to have been stored although its
   * answer was lost, `describe` is called again with the import as it is `now`. Resolves with the first outcome, or
   * immediately if nothing can be sent.
   */
  readonly correct: <Answer>(
    describe: (now?: ImportSession) => ImportRequest<Answer> | Promise<ImportRequest<Answer>>,
    ending: Ending<Answer>,
  ) => Promise<void>;
}

export const CorrectorContext = createContext<Corrector | undefined>(undefined);

export function useCorrector(): Corrector {
  const corrector = useContext(CorrectorContext);
  if (!corrector) throw new Error('Corrections belong to an import');
  return corrector;
}
