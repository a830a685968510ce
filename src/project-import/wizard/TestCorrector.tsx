import { type ReactNode, useState } from 'react';
import { type ImportSession, isFullSession } from '../../core/contracts/projectImports.ts';
import { testSession } from '../sessionFixture.ts';
import { CorrectorContext } from './CorrectorContext.ts';
import { useImportWrites } from './useImportWrites.ts';

interface Props {
  /** Receives the import that is fetched again after a failure. */
  readonly onUpdated?: (session: ImportSession) => void;
  readonly children: ReactNode;
}

/** Lets the panels of `testSession` send requests in tests as they do in the wizard. */
export function TestCorrector({ onUpdated, children }: Props) {
  const [isBusy, setIsBusy] = useState(false);
  const { write } = useImportWrites({
    sessionId: testSession.sessionId,
    visit: 0,
    isOnline: true,
    dispatch(action) {
      if (action.type === 'writeBegun') setIsBusy(true);
      if (action.type === 'writeEnded') setIsBusy(false);
      if (action.type === 'updated' && isFullSession(action.answer)) onUpdated?.(action.answer);
    },
  });
  return (
    <CorrectorContext
      value={{
        isBusy,
        canCorrect: !isBusy,
        correct: (describe, ending) =>
          write('correct', (now) => describe(now && isFullSession(now) ? now : undefined), ending),
      }}
    >
      {children}
    </CorrectorContext>
  );
}
