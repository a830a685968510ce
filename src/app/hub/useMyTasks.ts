import type { QueryFunctionContext } from '@tanstack/react-query';
import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { collectAllPages } from '../../core/api/collectAllPages.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAnswerForQuery } from '../../core/api/readAnswerForQuery.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { lazySchema } from '../../core/contracts/lazySchema.ts';
import { WorkObject } from '../../core/contracts/work.ts';
import type { NavigationProject } from '../../offline/hooks/useNavigationProjects.ts';
import { useOfflineAwareQuery } from '../../offline/hooks/useOfflineAwareQuery.ts';
import { useRefreshStoredList, useRefreshStoredWork } from '../../offline/hooks/useRefreshStoredData.ts';

export interface Task extends WorkObject {
  readonly project: Pick<NavigationProject, 'id' | 'name'>;
}

/** Loads the objects that are assigned to the user, from all projects. */
export function useMyTasks(userId: string, projects: readonly NavigationProject[] | undefined) {
  const tasks = useOfflineAwareQuery(
    {
      queryKey: queryKeys.ownTasks(
        userId,
        projects?.map(({ id }) => id),
      ),
      queryFn: (query) => fetchTasks(userId, projects ?? [], query),
    },
    ({ packages }) =>
      packages.flatMap(({ project: { id, name }, objects }) =>
        objects
          .filter(({ assignee }) => assignee?.id === userId)
          .map((object) => ({ ...object, project: { id, name } })),
      ),
    projects !== undefined,
  );
  useRefreshStoredWork(tasks.data);
  useRefreshStoredList('ownTasks', tasks.data);
  return tasks;
}

const FoundTask = lazySchema(() => z.object({ object: WorkObject, project: z.custom<Task['project']>() }));

async function fetchTasks(
  userId: string,
  projects: readonly NavigationProject[],
  query: QueryFunctionContext,
): Promise<Task[]> {
  const found: unknown[] = [];
  for (const project of projects) {
    const path = apiPath`/projects/${project.id}/work?assignee=${userId}`;
    const rows = await collectAllPages(path, 'objects', (page) => apiFetch(page, query));
    found.push(...rows.map((object) => ({ object, project })));
  }
  const tasks = readAnswerForQuery(query, FoundTask.array(), found);
  return tasks.map(({ object, project }) => ({ ...object, project }));
}
