import { useQueries } from '@tanstack/react-query';
import type { WorkSummary } from '../../core/contracts/work.ts';
import { workSummaryQuery } from '../../field-work/useWorkSummary.ts';
import type { NavigationProject } from '../../offline/hooks/useNavigationProjects.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { packageWorkSummary } from '../../offline/work/packageWorkSummary.ts';

export interface DashboardRow {
  readonly project: Pick<NavigationProject, 'id' | 'name'>;
  readonly summary: WorkSummary;
}

interface Dashboard {
  /** Absent while a summary is missing. */
  readonly rows?: readonly DashboardRow[];
  readonly error?: unknown;
}

/** The work of all projects that the user may see, in their order. */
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
  const error = online.find((summary) => summary.isError)?.error;
  if (error) return { error };
  const rows = (projects ?? []).flatMap((project, index) => {
    const summary = online[index]?.data;
    return summary ? [{ project, summary }] : [];
  });
  return projects && rows.length === projects.length ? { rows } : {};
}
