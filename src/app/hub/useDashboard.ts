import { useQueries } from '@tanstack/react-query';
import type { WorkFigures } from '../../core/contracts/work.ts';
import { joinFailures } from '../../core/ui/joinFailures.ts';
import type { ShownQuery } from '../../core/ui/QueryState.tsx';
import { workSummaryQuery } from '../../field-work/useWorkSummary.ts';
import type { NavigationProject } from '../../offline/hooks/useNavigationProjects.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { packageWorkSummary } from '../../offline/work/packageWorkSummary.ts';

export interface DashboardRow {
  readonly project: Pick<NavigationProject, 'id' | 'name'>;
  /** Undefined if the summary couldn't be loaded. */
  readonly summary: WorkFigures | undefined;
}

interface Dashboard {
  /** Absent until the summary of every project has been loaded or has failed to load. */
  readonly rows?: readonly DashboardRow[];
  /** All failed requests for summaries, combined into one. */
  readonly failure?: ShownQuery;
}

/** Loads the work summaries of all projects that the user may see, in the order of the project list. */
export function useDashboard(projects: readonly NavigationProject[] | undefined): Dashboard {
  const { localOnly, ready, packages } = useOfflineData();
  const online = useQueries({
    queries: localOnly ? [] : (projects ?? []).map(({ id }) => workSummaryQuery(id)),
  });

  if (localOnly) {
    if (!ready) return {};
    return {
      rows: packages.map((stored) => ({
        project: stored.project,
        summary: packageWorkSummary(stored),
      })),
    };
  }
  const failure = joinFailures(online);
  if (!projects || online.some(({ isFetched }) => !isFetched)) return { failure };
  return { rows: projects.map((project, index) => ({ project, summary: online[index]?.data })), failure };
}
