import { useState } from 'react';
import type { ProjectImportDraft } from '../../core/contracts/projectImports.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { cancelImport, deleteImport } from '../wizard/importClient.ts';
import { DraftRow } from './DraftRow.tsx';
import { nameOfDraft } from './nameOfDraft.ts';
import type { UploadStepProps } from './UploadStep.tsx';
import { useImportDrafts } from './useImportDrafts.ts';

type Props = Pick<UploadStepProps, 'online' | 'onResumeDraft' | 'onOpenProject' | 'onDraftEnded'>;

export type DraftEnd = 'cancel' | 'delete';

interface Ending {
  readonly draft: ProjectImportDraft;
  readonly way: DraftEnd;
  readonly isRunning: boolean;
}

/** The company's imports so far: to go on with, or to end. */
export function DraftsPanel({ online, onResumeDraft, onOpenProject, onDraftEnded }: Props) {
  const { t } = useTexts();
  const { drafts, error, isFetching, reload } = useImportDrafts();
  const [ending, setEnding] = useState<Ending>();
  const [hasFailed, setFailed] = useState(false);

  /** Without an answer the list tells whether it was done. */
  async function end({ draft, way }: Ending) {
    const { sessionId } = draft;
    setEnding({ draft, way, isRunning: true });
    setFailed(false);
    const sending = way === 'cancel' ? cancelImport(sessionId) : deleteImport(sessionId);
    const isAnswered = await sending.then(
      () => true,
      () => false,
    );
    const listed = await reload();
    const isEnded = isAnswered || (listed !== undefined && hasEnded(listed, sessionId, way));
    if (isEnded) onDraftEnded(sessionId);
    setFailed(!isEnded);
    setEnding(undefined);
  }

  return (
    <section className="panel import-drafts" aria-labelledby="import-drafts">
      <h2 id="import-drafts">
        {t('projectImport.drafts.heading')} {drafts && <span className="soft">({drafts.length})</span>}
      </h2>
      {hasFailed && <p role="alert">{t('projectImport.drafts.actionError')}</p>}
      {error && <ErrorState error={error} isRetrying={isFetching} onRetry={() => void reload()} />}
      {isFetching && !drafts && <LoadingIndicator label={t('projectImport.excel.loading')} />}
      {drafts?.length === 0 && <p className="soft">{t('projectImport.drafts.empty')}</p>}
      {drafts && (
        <ul className="rows">
          {drafts.map((draft) => (
            <DraftRow
              key={draft.sessionId}
              draft={draft}
              isDisabled={!online}
              onResume={() => onResumeDraft(draft.sessionId)}
              onOpenProject={onOpenProject}
              onEnd={(way) => setEnding({ draft, way, isRunning: false })}
            />
          ))}
        </ul>
      )}
      {ending && (
        <EndDialog ending={ending} onConfirm={() => void end(ending)} onCancel={() => setEnding(undefined)} />
      )}
    </section>
  );
}

function hasEnded(drafts: readonly ProjectImportDraft[], id: string, way: DraftEnd): boolean {
  const draft = drafts.find(({ sessionId }) => sessionId === id);
  return draft === undefined || (way === 'cancel' && draft.displayStage === 'CANCELLED');
}

interface EndDialogProps {
  readonly ending: Ending;
  readonly onConfirm: () => void;
  readonly onCancel: () => void;
}

function EndDialog({ ending: { draft, way, isRunning }, onConfirm, onCancel }: EndDialogProps) {
  const { t } = useTexts();
  const name = nameOfDraft(draft);
  const isDeletion = way === 'delete';
  return (
    <ConfirmDialog
      title={t(isDeletion ? 'projectImport.drafts.deleteConfirmTitle' : 'projectImport.drafts.cancel')}
      busy={isRunning}
      onConfirm={onConfirm}
      onCancel={onCancel}
    >
      <p>{isDeletion ? t('projectImport.drafts.deleteConfirmBody', { name }) : name}</p>
    </ConfirmDialog>
  );
}
