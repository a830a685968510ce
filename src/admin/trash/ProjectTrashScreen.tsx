/*
 * Moves one project to the trash in three steps: a preview query delivers the counts, name and
 * version, a form asks for confirmation, and sendMove posts a command built from that preview.
 * Query and write are tied together twice. The isMoved flag stops the query once the move is
 * answered, and the status of the write decides whether a PROJECT_DELETED error may replace the
 * form. After a success, the trash list replaces this page in the history.
 */
import { useQuery } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { Link, useNavigate, useParams } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery, repeatAfterFailure } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { type TrashCommandInput, TrashPreview } from '../../core/contracts/projectTrash.ts';
import { toOneLine } from '../../core/contracts/toOneLine.ts';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useFocusOnChange } from '../../core/ui/useFocusOnChange.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ConfirmDeletionForm } from './ConfirmDeletionForm.tsx';
import { searchInTrash } from './searchInTrash.ts';
import './trash.css';

/** The page on which an administrator moves a project to the trash. */
export function ProjectTrashScreen({ user }: { readonly user: User }) {
  const { id = '' } = useParams();
  // The role is checked outside DangerZone, so that its hooks, and with them the preview request,
  // don't run for other users.
  if (user.role !== 'ADMIN') return <ErrorState error={new ApiError(403, 'FORBIDDEN')} />;
  return <DangerZone projectId={id} />;
}

function DangerZone({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const navigate = useNavigate();
  const layer = useOfflineLayer();
  const [isConfirming, setIsConfirming] = useState(false);
  const opener = useFocusOnChange<HTMLButtonElement>(String(isConfirming));
  // This is a ref because the query's enabled callback must see the change at once, not only after
  // the next render.
  const isMoved = useRef(false);

  // Automatic retries are off, so an error shows at once, and refetchInterval decides about
  // repeating. With a gcTime of 0, a reopened page doesn't start from an old preview, whose
  // version the server might refuse.
  const { data, error, isFetching } = useQuery({
    ...readQuery(
      queryKeys.trashPreview(projectId),
      apiPath`/projects/${projectId}/trash-preview`,
      TrashPreview,
    ),
    // Once the project is in the trash, the server refuses this request.
    enabled: () => !isMoved.current,
    retry: false,
    refetchInterval: repeatAfterFailure,
    gcTime: 0,
  });
  const move = useServerWrite('trash', {
    async onAnswer() {
      // The flag is set before the await. Otherwise a refetch during the vault call could still
      // ask for the preview of a moved project.
      isMoved.current = true;
      // The server has moved the project, even if the device can't record that.
      if (layer.getVaultUserId() !== '') await layer.markProjectDeleted(projectId).catch(() => {});
    },
  });

  function sendMove() {
    if (!data) return;
    const project = apiPath`/projects/${projectId}`;
    const path = joinPaths(project, apiPath`/trash`);
    // Each confirmation gets a new request id and the version of the latest preview. The name goes
    // out exactly as the preview delivered it, not in the one-line form that the page displays.
    const command = { requestId: crypto.randomUUID(), version: data.version, confirmName: data.name };
    const outcome = searchInTrash(projectId, true);
    move.mutate(serverWrite<TrashCommandInput>('POST', path, command, outcome, { versionOf: project }), {
      onSuccess: () => navigate('/admin/trash', { replace: true }),
    });
  }

  // If an attempt got no answer, it may have moved the project. The form stays then, so that a retry can confirm
  // the move.
  const isGone = hasCode(error, 'PROJECT_DELETED') && move.status === 'idle';
  // After a failed refetch the query still holds its earlier data, so the form survives network
  // errors. If the project is gone and no move was tried, undefined is passed on purpose, so that
  // the error shows instead of the old preview.
  if (!data || isGone) return <QueryState query={{ data: undefined, error, isFetching }} />;

  const { objects, tasks, photos } = data;
  const name = toOneLine(data.name);
  return (
    <>
      <PageHeader
        title={t('trash.manage')}
        description={<span className="written">{name}</span>}
        actions={
          <Link className="button" to={`/projects/${projectId}`}>
            {t('backToProject')}
          </Link>
        }
      />
      <section className="panel trash-danger">
        <h2>{t('trash.delete')}</h2>
        <p>{t('trash.counts', { objects, tasks, photos })}</p>
        <p>{t('trash.warning')}</p>
        <p>{t('trash.retention')}</p>
        {isConfirming ? (
          <ConfirmDeletionForm
            name={name}
            isRunning={move.isPending}
            error={move.error}
            onConfirm={sendMove}
            onCancel={() => {
              // Besides clearing the error, this sets the status back to idle, so a
              // PROJECT_DELETED error can replace the page again.
              move.reset();
              setIsConfirming(false);
            }}
          />
        ) : (
          <button ref={opener} type="button" className="danger" onClick={() => setIsConfirming(true)}>
            {t('trash.delete')}
          </button>
        )}
      </section>
    </>
  );
}

function hasCode(error: unknown, code: string): boolean {
  return error instanceof ApiError && error.code === code;
}
