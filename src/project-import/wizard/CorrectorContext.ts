import { createContext, useContext } from 'react';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import type { Ending, ImportRequest } from './ImportRequest.ts';

/** The way on which every panel checks and corrects the import: one after the other. */
export interface Corrector {
  /** Something else of the import is being written or checked. */
  readonly isBusy: boolean;
  /** Nothing else is under way, and the import still takes changes. */
  readonly canCorrect: boolean;
  /**
   * Has `describe` make what is sent, for the import as it is `now` where the user's own last change came between. It ends
   * with the first outcome, or at once when nothing can be sent.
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
