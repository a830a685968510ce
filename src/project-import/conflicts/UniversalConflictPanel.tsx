import { useState } from 'react';
import type {
  ConflictSet,
  RevalidationResult,
  UniversalConflict,
} from '../../core/contracts/importWorkbook.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { useCorrector } from '../wizard/CorrectorContext.ts';
import { useImportPart } from '../wizard/useImportPart.ts';
import { fetchConflicts, fetchImportHistory, resolveConflict } from '../wizard/workbookClient.ts';
import { ConflictList, type OpenDecision } from './ConflictList.tsx';
import { CorrectionHistory } from './CorrectionHistory.tsx';
import { DecisionForm } from './DecisionForm.tsx';
import type { DecisionDraft } from './describeDecision.ts';
import { PopsBlock } from './PopsBlock.tsx';
import { RevalidationBanner } from './RevalidationBanner.tsx';
import './conflicts.css';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly onUpdated: (session: ImportSession) => void;
  readonly onOpenSourceRow: (sheet: string, row?: number, column?: string) => void;
}

interface Result {
  readonly revalidation: RevalidationResult;
  /** The import's version after the decision. The result is hidden once the import has changed again. */
  readonly version: number;
}

/** The conflict whose form is open, as it last was in the list, and its position there. */
interface StandingConflict {
  readonly conflict: UniversalConflict;
  readonly at: number;
}

/** Lists the workbook's open conflicts with the forms to decide them, and the history of all corrections. */
export function UniversalConflictPanel({ session, online, onUpdated, onOpenSourceRow }: Props) {
  const conflicts = useImportPart(session, 'conflicts', fetchConflicts);
  const history = useImportPart(session, 'history', fetchImportHistory);
  const { canCorrect, correct } = useCorrector();
  const input = useGuardedPart();
  const [opened, setOpened] = useState<OpenDecision>();
  const [standing, setStanding] = useState<StandingConflict>();
  const [error, setError] = useState<unknown>();
  const [result, setResult] = useState<Result>();
  const set = conflicts.data;
  const entries = history.data?.entries;
  const canDecide = online && canCorrect;

  function open(decision: OpenDecision | undefined) {
    setOpened(decision);
    setError(undefined);
  }

  const at = set?.conflicts.findIndex(({ conflictId }) => conflictId === opened?.conflictId) ?? -1;
  const conflict = set?.conflicts[at];
  if (conflict && conflict !== standing?.conflict) setStanding({ conflict, at });
  // A resolved conflict stays in the list for as long as its form contains unsaved input.
  const isSettled = opened !== undefined && set !== undefined && conflict === undefined;
  if (isSettled && !input.holdsInput()) setOpened(undefined);
  const shown = isSettled && standing ? withConflict(set, standing) : set;

  function decide(decision: DecisionDraft, endInput: () => boolean): Promise<void> {
    setError(undefined);
    return correct(
      (now = session) =>
        resolveConflict(now, {
          ...decision,
          expectedVersion: now.version,
          expectedModelHash: now.normalizedModelHash,
        }),
      {
        onDone(answer) {
          conflicts.take(answer.conflicts, answer.session);
          onUpdated(answer.session);
          setResult({ revalidation: answer.revalidationResult, version: answer.session.version });
          setError(undefined);
          if (endInput()) setOpened(undefined);
        },
        onFailed: setError,
      },
    );
  }

  if (session.sourceMetadata.excelSourceAvailable !== true) return null;
  const hasConflicts = shown && (shown.isUniversal || shown.multiPopBlocked || shown.conflicts.length > 0);
  const hasHistory = entries && (hasConflicts || entries.length > 0);
  return (
    <div className={opened ? 'import-conflicts has-decision' : 'import-conflicts'}>
      {set?.multiPopBlocked && <PopsBlock pops={set.detectedPops} />}
      {result?.version === session.version && <RevalidationBanner result={result.revalidation} />}
      {!opened && <ErrorAlert error={error} ownTexts="projectImport.errors" />}
      {hasConflicts && (
        <DirtyFlagContext value={input.report}>
          <ConflictList
            set={shown}
            opened={opened}
            onOpen={(decision, andThen) =>
              input.askBefore(() => {
                open(decision);
                andThen?.();
              })
            }
            form={(conflict, actionKind) => (
              <DecisionForm
                key={`${conflict.conflictId} ${actionKind}`}
                conflict={conflict}
                actionKind={actionKind}
                error={error}
                isSettled={isSettled}
                set={shown}
                canSend={canDecide && conflicts.isCurrent && !isSettled}
                onDecide={decide}
                onClose={() => open(undefined)}
                onOpenSourceRow={(...place) =>
                  input.askBefore(() => {
                    open(undefined);
                    onOpenSourceRow(...place);
                  })
                }
              />
            )}
            canDecide={canDecide}
          />
        </DirtyFlagContext>
      )}
      {conflicts.error && (
        <ErrorState error={conflicts.error} ownTexts="projectImport.errors" onRetry={conflicts.reload} />
      )}
      {hasHistory && <CorrectionHistory entries={entries} />}
      {history.error && (
        <ErrorState error={history.error} ownTexts="projectImport.errors" onRetry={history.reload} />
      )}
    </div>
  );
}

function withConflict(set: ConflictSet, { conflict, at }: StandingConflict): ConflictSet {
  return { ...set, conflicts: [...set.conflicts.slice(0, at), conflict, ...set.conflicts.slice(at)] };
}
