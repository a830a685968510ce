/*
 * Sends a request to undo the newest history entry of a review and hands the answer to the caller.
 * The request goes through correct, whose canCorrect must hold along with a connection before run
 * does anything. A failure is kept here until forgetFailure clears it or another one replaces it.
 */
import { useState } from 'react';
import type { EngineeringHistoryEntry, EngineeringReview } from '../../core/contracts/engineeringReview.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { useCorrector } from '../wizard/CorrectorContext.ts';
import { undoEngineeringAction } from '../wizard/engineeringClient.ts';
import { explainRefusal } from './explainRefusal.ts';

interface Options {
  readonly session: ImportSession;
  readonly review: EngineeringReview;
  readonly online: boolean;
  readonly onUndone: (session: ImportSession, review: EngineeringReview, summary: string) => void;
}

export type Undo = ReturnType<typeof useUndo>;

/** Undoes the last change made in the engineering review. */
export function useUndo({ session, review, online, onUndone }: Options) {
  const { canCorrect, correct } = useCorrector();
  // The error is wrapped in an object, so that even an undefined error counts as a failure.
  const [failure, setFailure] = useState<{ readonly error: unknown }>();
  const canUndo = online && canCorrect;
  return {
    canUndo,
    errorText: failure && explainRefusal(failure.error),
    forgetFailure: () => setFailure(undefined),

    run() {
      if (!canUndo) return;
      const state = { expectedVersion: review.version, expectedModelHash: review.modelHash };
      const last = findLastChange(review.history);
      void correct(() => undoEngineeringAction(session.sessionId, state, last), {
        onDone: (answer) => onUndone(answer.session, answer.review, answer.undoneSummary),
        onFailed: (error) => setFailure({ error }),
      });
    },
  };
}

function findLastChange(history: readonly EngineeringHistoryEntry[]): EngineeringHistoryEntry | undefined {
  // The order of the history doesn't matter: versions 4, 6, 5 give 6. On a tie the earlier entry
  // stays, and an empty history gives undefined.
  return history.reduce<EngineeringHistoryEntry | undefined>(
    (last, entry) => (last && last.version >= entry.version ? last : entry),
    undefined,
  );
}
