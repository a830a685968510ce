import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import type { ProjectImportDraft } from '../../core/contracts/projectImports.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { cancelImport, deleteImport } from '../wizard/importClient.ts';
import { DraftRow } from './DraftRow.tsx';
import { importDraftsQuery } from './importDraftsQuery.ts';
import { nameOfDraft } from './nameOfDraft.ts';
import type { UploadStepProps } from './UploadStep.tsx';

type Props = Pick<UploadStepProps, 'online' | 'onResumeDraft' | 'onOpenProject' | 'onDraftEnded'>;

export type DraftEnd = 'cancel' | 'delete';

interface Ending {
  readonly draft: ProjectImportDraft;
  readonly way: DraftEnd;
}

/** Lists the company's imports, which the user can continue, cancel or delete. */
export function DraftsPanel({ online, onResumeDraft, onOpenProject, onDraftEnded }: Props) {
  const { t } = useTexts();
  const { data, error, isFetching, refetch } = useQuery(importDraftsQuery);
  const drafts = data?.items;
  const [ending, setEnding] = useState<Ending>();
  const { isPending, error: failure, mutate } = useServerWrite('projectImport');

  function end({ draft: { sessionId }, way }: Ending) {
    mutate(way === 'cancel' ? cancelImport(sessionId) : deleteImport(sessionId), {
      onSuccess: () => onDraftEnded(sessionId),
      onSettled: () => setEnding(undefined),
    });
  }

  return (
    <section className="panel import-drafts" aria-labelledby="import-drafts">
      <h2 id="import-drafts">
        {t('projectImport.drafts.heading')} {drafts && <span className="soft">({drafts.length})</span>}
      </h2>
      {failure && <p role="alert">{t('projectImport.drafts.actionError')}</p>}
      {error && <ErrorState error={error} isRetrying={isFetching} onRetry={() => void refetch()} />}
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
              onEnd={(way) => setEnding({ draft, way })}
            />
          ))}
        </ul>
      )}
      {ending && (
        <EndDialog
          ending={ending}
          isRunning={isPending}
          onConfirm={() => end(ending)}
          onCancel={() => setEnding(undefined)}
        />
      )}
    </section>
  );
}

interface EndDialogProps {
  readonly ending: Ending;
  readonly isRunning: boolean;
  readonly onConfirm: () => void;
  readonly onCancel: () => void;
}

function EndDialog({ ending: { draft, way }, isRunning, onConfirm, onCancel }: EndDialogProps) {
  const { t } = useTexts();
  const name = nameOfDraft(draft);
  const isDeletion = way === 'delete';
  return (
    <ConfirmDialog
      title={t(isDeletion ? 'projectImport.drafts.deleteConfirmTitle' : 'projectImport.drafts.cancel')}
      busy={isRunning}
      cancelText={isDeletion ? undefined : t('no')}
      onConfirm={onConfirm}
      onCancel={onCancel}
    >
      <p>{isDeletion ? t('projectImport.drafts.deleteConfirmBody', { name }) : name}</p>
    </ConfirmDialog>
  );
}
