import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { collectAllPages } from '../../core/api/collectAllPages.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { WorkObject } from '../../core/contracts/work.ts';
import { useFollowedWork } from '../../offline/hooks/useFollowedList.ts';
import type { NavigationProject } from '../../offline/hooks/useNavigationProjects.ts';
import { useOfflineAwareQuery } from '../../offline/hooks/useOfflineAwareQuery.ts';

export interface Task extends WorkObject {
  readonly project: Pick<NavigationProject, 'id' | 'name'>;
}

/** The objects of all projects that are assigned to the user. */
export function useMyTasks(userId: string, projects: readonly NavigationProject[] | undefined) {
  const tasks = useOfflineAwareQuery(
    {
      queryKey: queryKeys.ownTasks(
        userId,
        projects?.map(({ id }) => id),
      ),
      queryFn: ({ signal }) => fetchTasks(userId, projects ?? [], signal),
    },
    ({ packages }) =>
      packages.flatMap(({ project: { id, name }, objects }) =>
        objects
          .filter(({ assignee }) => assignee?.id === userId)
          .map((object) => ({ ...object, project: { id, name } })),
      ),
    projects !== undefined,
  );
  useFollowedWork(tasks.data);
  return tasks;
}

async function fetchTasks(
  userId: string,
  projects: readonly NavigationProject[],
  signal: AbortSignal,
): Promise<Task[]> {
  const tasks: Task[] = [];
  for (const project of projects) {
    const path = apiPath`/projects/${project.id}/work?assignee=${userId}`;
    const rows = await collectAllPages(path, 'objects', (page) => apiFetch(page, { signal }));
    tasks.push(
      ...z
        .array(WorkObject)
        .parse(rows)
        .map((object) => ({ ...object, project })),
    );
  }
  return tasks;
}
