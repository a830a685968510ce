import { useState } from 'react';
import type { EngineeringHistoryEntry, EngineeringReview } from '../../core/contracts/engineeringReview.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useCorrector } from '../wizard/CorrectorContext.ts';
import { undoEngineeringAction } from '../wizard/engineeringClient.ts';
import { explainRefusal } from './explainRefusal.ts';

interface Options {
  readonly session: ImportSession;
  readonly review: EngineeringReview;
  readonly online: boolean;
  readonly onUndone: (session: ImportSession, review: EngineeringReview, summary: string) => void;
}

interface Failed {
  readonly error: unknown;
  readonly change: EngineeringHistoryEntry | undefined;
}

export type Undo = ReturnType<typeof useUndo>;

/** Takes the last engineering change back. */
export function useUndo({ session, review, online, onUndone }: Options) {
  const { t } = useTexts();
  const { isBusy, correct } = useCorrector();
  const [failed, setFailed] = useState<Failed>();
  // The answer may have got lost, or a colleague has taken it back: a second press would undo the change before it.
  const isDone = failed?.change !== undefined && !review.history.some(({ id }) => id === failed.change?.id);
  const canUndo = online && !isBusy && review.version >= session.version;
  return {
    canUndo,
    errorText: failed && !isDone ? explainRefusal(failed.error) : undefined,
    /** Tells of an undo that was carried out although it seemed to fail. */
    doneAfterAll: isDone
      ? t('projectImport.engineering.undoneBanner', { summary: failed.change?.summary ?? '' })
      : '',
    forgetFailure: () => setFailed(undefined),

    async run() {
      if (!canUndo) return;
      const { version: expectedVersion, modelHash: expectedModelHash } = review;
      const change = findLastChange(review.history);
      const outcome = await correct(async () => {
        const answer = await undoEngineeringAction(session.sessionId, { expectedVersion, expectedModelHash });
        onUndone(answer.session, answer.review, answer.undoneSummary);
      });
      if (outcome && !outcome.isDone) setFailed({ error: outcome.error, change });
    },
  };
}

function findLastChange(history: readonly EngineeringHistoryEntry[]): EngineeringHistoryEntry | undefined {
  return history.reduce<EngineeringHistoryEntry | undefined>(
    (last, entry) => (last && last.version >= entry.version ? last : entry),
    undefined,
  );
}
