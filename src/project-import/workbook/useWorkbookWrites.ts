import { useState } from 'react';
import type { EditedState } from '../../core/contracts/importWorkbook.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { useErrorText } from '../../core/ui/useErrorText.ts';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useCorrector } from '../wizard/CorrectorContext.ts';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly onUpdated: (session: ImportSession) => void;
}

type Outcome = { readonly done: TextKey } | { readonly error: unknown };

export type WorkbookWrites = ReturnType<typeof useWorkbookWrites>;

/** Sends corrections of the workbook, and tells how the last of them ended. */
export function useWorkbookWrites({ session, online, onUpdated }: Props) {
  const { sessionId, version, normalizedModelHash } = session;
  const { isBusy, correct } = useCorrector();
  const { t } = useTexts();
  const errorText = useErrorText('projectImport.errors');
  const [outcome, setOutcome] = useState<Outcome>();

  return {
    online,
    isBusy,
    canWrite: online && !isBusy,
    success: outcome && 'done' in outcome ? t(outcome.done) : '',
    failure: outcome && 'error' in outcome ? errorText(outcome.error) : undefined,
    forgetOutcome: () => setOutcome(undefined),
    fail: (error: unknown) => setOutcome({ error }),

    /** Tells whether it was done. `isThere` looks for what a write without an answer may have left behind. */
    async write(
      done: TextKey,
      send: (sessionId: string, state: EditedState) => Promise<ImportSession>,
      isThere?: (sessionId: string) => Promise<boolean>,
    ): Promise<boolean> {
      if (!online) return false;
      setOutcome(undefined);
      const state = { expectedVersion: version, expectedModelHash: normalizedModelHash };
      const result = await correct(async () => onUpdated(await send(sessionId, state)));
      if (result === undefined) return false;
      const hasChanged = !result.isDone && result.session !== undefined && result.session.version !== version;
      const isDone =
        result.isDone || (hasChanged && (await isThere?.(sessionId).catch(() => false)) === true);
      setOutcome(isDone ? { done } : { error: result.isDone ? undefined : result.error });
      return isDone;
    },
  };
}
