import { useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { collectFirstPages } from '../../core/api/collectAllPages.ts';
import { fetchAuthSession } from '../../core/api/fetchAuthSession.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAnswerForQuery } from '../../core/api/readAnswerForQuery.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { WorkObject } from '../../core/contracts/work.ts';
import { compareNames } from '../../core/display/naturalCompare.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';

const MOST_PAGES = 40;

const ListedProject = z.object({ id: z.string(), name: z.string().optional() });
export type ListedProject = z.infer<typeof ListedProject>;

const ListedTask = WorkObject.pick({ id: true, kind: true, label: true, address: true });

/** The projects that the server offers the vault's user. Locks the vault if another user is signed in. */
export function useServerProjects(userId: string) {
  const layer = useOfflineLayer();
  const isOnline = useIsOnline();
  return useQuery({
    queryKey: queryKeys.projects(userId, 'field-work'),
    queryFn: async (query) => {
      const { user } = await fetchAuthSession();
      if (user.id !== userId) {
        // The answer may be late: by then, the next user's vault may be open, which must stay open.
        if (layer.getVaultUserId() === userId) layer.lockVault();
        return [];
      }
      const { rows } = await collectFirstPages(apiPath`/projects`, 'items', MOST_PAGES, (path) =>
        apiFetch(path, query),
      );
      return readAnswerForQuery(query, z.array(ListedProject), rows).toSorted(compareNames);
    },
    enabled: isOnline,
    retry: false,
  });
}

/** The objects of a project that can be downloaded individually. */
export function useServerTasks(projectId: string | undefined) {
  const isOnline = useIsOnline();
  return useQuery({
    queryKey: queryKeys.downloadableTasks(projectId),
    queryFn: async (query) => {
      const path = apiPath`/projects/${projectId ?? ''}/work`;
      const { rows } = await collectFirstPages(path, 'objects', MOST_PAGES, (page) => apiFetch(page, query));
      return readAnswerForQuery(query, z.array(ListedTask), rows);
    },
    enabled: isOnline && projectId !== undefined,
    retry: false,
  });
}
