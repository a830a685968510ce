import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery, repeatAfterFailure } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { type TrashCommandInput, type TrashedProject, TrashPage } from '../../core/contracts/projectTrash.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { RestoreDialog } from './RestoreDialog.tsx';
import { searchInTrash } from './searchInTrash.ts';
import { TrashedProjectPanel } from './TrashedProjectPanel.tsx';
import './trash.css';

const POLL_MS = 10_000;

/**
 * The company's projects in the trash, with the work that crews' devices still hold for them. Projects can be
 * restored.
 */
export function TrashListScreen({ user }: { readonly user: User }) {
  if (user.role !== 'ADMIN') return <ErrorState error={new ApiError(403, 'FORBIDDEN')} />;
  return <TrashList />;
}

interface Restoring {
  readonly project: TrashedProject;
  readonly panel: HTMLElement | null;
}

function TrashList() {
  const { t } = useTexts();
  const layer = useOfflineLayer();
  const [page, setPage] = useListPage();
  const [restoring, setRestoring] = useState<Restoring>();
  const { data, error, isFetching, isPlaceholderData } = useQuery({
    ...readQuery(queryKeys.trash(page), apiPath`/project-trash?page=${page}`, TrashPage),
    retry: false,
    // Crews' devices only report their undelivered work once the project is in the trash, so a cached list may lack
    // it.
    staleTime: 0,
    refetchInterval: (asked) => (asked.state.error ? repeatAfterFailure(asked) : POLL_MS),
    placeholderData: keepPreviousData,
  });
  const list = useRef<HTMLElement>(null);

  const restore = useServerWrite('trash', {
    async onAnswer() {
      if (!restoring) return;
      if (layer.getVaultUserId() !== '') {
        // The server has restored the project, even if the device can't record that.
        await layer.restoreDeletedProject(restoring.project.id).catch(() => {});
        void layer.prepareOfflinePackages(true);
      }
      flushSync(() => setRestoring(undefined));
      // The success may arrive late, when the user is already busy elsewhere.
      const { activeElement } = document;
      if (activeElement !== document.body && !restoring.panel?.contains(activeElement)) return;
      // The project is about to disappear from the list, so the focus moves to the project beside it.
      const { nextElementSibling, previousElementSibling } = restoring.panel ?? {};
      const neighbour = nextElementSibling ?? previousElementSibling;
      (neighbour instanceof HTMLElement ? neighbour : list.current)?.focus();
    },
  });

  function sendRestore({ project }: Restoring) {
    // After a refusal, the refetched list contains the current version.
    const { id, version, name } = data?.items.find((item) => item.id === project.id) ?? project;
    const command = { requestId: crypto.randomUUID(), version, confirmName: name };
    const versionOf = apiPath`/projects/${id}`;
    const path = joinPaths(versionOf, apiPath`/restore`);
    restore.mutate(
      serverWrite<TrashCommandInput>('POST', path, command, searchInTrash(id, false), { versionOf }),
    );
  }

  return (
    <>
      <PageHeader title={t('trash.title')} />
      <div className="trash-notes soft">
        <p>{t('trash.purgeBlocked')}</p>
        <p>{t('trash.noticesHint')}</p>
      </div>
      <section ref={list} tabIndex={-1} aria-label={t('trash.title')}>
        <PagedList
          query={{ data, error, isFetching, isPlaceholderData }}
          page={page}
          onPage={setPage}
          empty={<EmptyState title={t('trash.empty')} />}
        >
          {(projects) =>
            projects.map((project) => (
              <TrashedProjectPanel
                key={project.id}
                project={project}
                isHeld={restore.isPending && !restoring}
                onRestore={(panel) => {
                  restore.reset();
                  setRestoring({ project, panel });
                }}
              />
            ))
          }
        </PagedList>
      </section>
      {restoring && (
        <RestoreDialog
          name={restoring.project.name}
          isRunning={restore.isPending}
          error={restore.error}
          onRestore={() => sendRestore(restoring)}
          onClose={() => setRestoring(undefined)}
        />
      )}
    </>
  );
}
