import { useState } from 'react';
import type { EditedState } from '../../core/contracts/importWorkbook.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { useErrorText } from '../../core/ui/useErrorText.ts';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useCorrector } from '../wizard/CorrectorContext.ts';
import type { ImportRequest } from '../wizard/ImportRequest.ts';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly onUpdated: (session: ImportSession) => void;
}

type Outcome =
  // Shown only until another panel changes the import, since that reports its own result.
  { readonly done: TextKey; readonly version: number } | { readonly error: unknown };

export type WorkbookWrites = ReturnType<typeof useWorkbookWrites>;

/** Sends corrections of the workbook, and holds the result of the last one. */
export function useWorkbookWrites({ session, online, onUpdated }: Props) {
  const { isBusy, canCorrect, correct } = useCorrector();
  const { t } = useTexts();
  const errorText = useErrorText('projectImport.errors');
  const [outcome, setOutcome] = useState<Outcome>();

  return {
    online,
    isBusy,
    canWrite: online && canCorrect,
    success: outcome && 'done' in outcome && outcome.version >= session.version ? t(outcome.done) : '',
    failure: outcome && 'error' in outcome ? errorText(outcome.error) : undefined,
    forgetOutcome: () => setOutcome(undefined),
    fail: (error: unknown) => setOutcome({ error }),

    /** Resolves with the first outcome. If the answer gets lost, `onDone` may run later. */
    async write(
      done: TextKey,
      describe: (sessionId: string, state: EditedState) => ImportRequest<ImportSession>,
      onDone: () => unknown,
    ): Promise<void> {
      if (!online) return;
      setOutcome(undefined);
      await correct(
        ({ sessionId, version, normalizedModelHash } = session) =>
          describe(sessionId, { expectedVersion: version, expectedModelHash: normalizedModelHash }),
        {
          onDone(answer) {
            onUpdated(answer);
            setOutcome({ done, version: answer.version });
            return onDone();
          },
          onFailed: (error) => setOutcome({ error }),
        },
      );
    },
  };
}
