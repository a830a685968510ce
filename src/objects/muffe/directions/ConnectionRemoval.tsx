import { useMutation } from '@tanstack/react-query';
import { ApiError } from '../../../core/api/ApiError.ts';
import { apiPath, joinPaths } from '../../../core/api/apiPath.ts';
import { apiFetch } from '../../../core/api/serverClient.ts';
import { serverWrite } from '../../../core/api/serverWrite.ts';
import type { VersionInput } from '../../../core/contracts/fields.ts';
import { DeletionPreview, type MuffeCableWork } from '../../../core/contracts/muffe.ts';
import { readAnswer } from '../../../core/contracts/readAnswer.ts';
import { ConfirmDialog } from '../../../core/ui/ConfirmDialog.tsx';
import { RunButton } from '../../../core/ui/RunButton.tsx';
import { cablePath } from '../../../editing/cables/cablePath.ts';
import { useCablesAt } from '../../../editing/cables/useCablesAt.ts';
import { useServerWrite } from '../../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { TopologyFailure } from '../../cables/topology/TopologyFailure.tsx';
import { nameDirectionCable } from '../nameDirection.ts';
import { connectionPath } from './directionPath.ts';
import { nameTarget } from './nameTarget.ts';

interface Props {
  readonly work: Pick<
    MuffeCableWork,
    'projectId' | 'muffeId' | 'connectionId' | 'connection' | 'physicalCable' | 'target'
  >;
  readonly onRemoved?: () => void;
}

/** Removes a connection from both of its ends. Asks the server first what would be lost. */
export function ConnectionRemoval({ work, onRemoved }: Props) {
  const { t } = useTexts();
  const path = connectionPath(work);
  const preview = useMutation({
    async mutationFn() {
      try {
        return readAnswer(DeletionPreview, await apiFetch(joinPaths(path, apiPath`/deletion-preview`)));
      } catch (error) {
        if (!(error instanceof ApiError && error.hasOwnCode && error.status === 404)) throw error;
        // The connection is already gone, perhaps because of the user's previous click. Sending the removal
        // confirms that, and refreshes the list.
        remove();
        return undefined;
      }
    },
  });
  const write = useServerWrite('network');
  const { version } = work.connection;
  const atMuffe = useCablesAt(work.projectId, { type: 'MUFFE', id: work.muffeId });

  function ask() {
    write.reset();
    preview.mutate();
  }

  function remove() {
    const versionOf = cablePath({ projectId: work.projectId, id: work.connectionId });
    write.mutate(serverWrite<VersionInput>('DELETE', path, { version }, 'repeatable', { versionOf }), {
      onSuccess: onRemoved,
      onSettled: preview.reset,
    });
  }

  return (
    <>
      <RunButton isRunning={preview.isPending || write.isPending} onClick={ask}>
        {t('network.removeConnection')}
      </RunButton>
      {preview.data?.blockedByApprovedPlan && <p role="alert">{t('reziz.cablePlanBlocked')}</p>}
      <TopologyFailure projectId={work.projectId} error={preview.error ?? write.error} />
      {preview.data?.blockedByApprovedPlan === false && (
        <ConfirmDialog
          title={t('network.removeConnection')}
          busy={write.isPending}
          onConfirm={remove}
          onCancel={preview.reset}
        >
          {preview.data.hasCompletedWork && (
            <p className="work-warning">{t('reziz.deleteCompletedWarning')}</p>
          )}
          <p>
            {t('network.removeConnectionConfirm', {
              line: nameDirectionCable(work, atMuffe),
              target: nameTarget(work.target),
            })}
          </p>
        </ConfirmDialog>
      )}
    </>
  );
}
