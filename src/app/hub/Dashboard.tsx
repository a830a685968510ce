/*
 * Shows key figures over all projects and below them a progress row per project. The caller passes
 * in the project query, and useDashboard turns its data into rows that pair a project with its
 * summary. Until both exist, a loading or query state takes the place of the content. After that,
 * the states of both queries are shown below the rows, so a failure doesn't hide what has already
 * loaded.
 */
import { Link } from 'react-router';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { FactList } from '../../core/ui/FactList.tsx';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { ProgressBar } from '../../core/ui/ProgressBar.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import type { useNavigationProjects } from '../../offline/hooks/useNavigationProjects.ts';
import { useRefreshStoredSummary } from '../../offline/hooks/useRefreshStoredData.ts';
import { WorkDelivery } from '../../offline/ui/WorkDelivery.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import './hub.css';
import { sumDashboard } from './sumDashboard.ts';
import { type DashboardRow, useDashboard } from './useDashboard.ts';

/** Shows the totals of all projects and the progress of each one. */
export function Dashboard({ projects }: { readonly projects: ReturnType<typeof useNavigationProjects> }) {
  // Called before the early returns, as React requires, and therefore also while the projects are
  // still undefined.
  const { rows, failure } = useDashboard(projects.data);
  if (!projects.data) return <QueryState query={projects} />;
  if (!rows) return <LoadingState />;
  return (
    <>
      <Figures projectCount={projects.data.length} rows={rows} />
      <ProjectProgress rows={rows} />
      <QueryState query={projects} />
      {failure && <QueryState query={failure} />}
    </>
  );
}

function Figures({
  projectCount,
  rows,
}: {
  /**
   * Counted from the project list and not from the rows, so it is known even when the sums below
   * are not.
   */
  readonly projectCount: number;
  readonly rows: readonly DashboardRow[];
}) {
  const { t } = useTexts();
  // A dash means unknown, while a real 0 is kept: the defaults replace only undefined, and the
  // empty object covers a missing sum.
  const { objects = '—', active = '—', completed = '—' } = sumDashboard(rows) ?? {};
  const figures = [
    [t('projects'), projectCount],
    [t('ui339.objects'), objects],
    [t('home.activeObjects'), active],
    [t('home.completedObjects'), completed],
  ] as const;
  return <FactList facts={figures} className="panel figures" />;
}

function ProjectProgress({ rows }: { readonly rows: readonly DashboardRow[] }) {
  const { t } = useTexts();
  return (
    <section className="panel">
      <h2>{t('ui339.projectProgress')}</h2>
      {rows.length === 0 && <EmptyState />}
      <ul className="rows project-rows">
        {rows.map((row) => (
          <ProjectRow key={row.project.id} {...row} />
        ))}
      </ul>
    </section>
  );
}

/**
 * The summary can be missing. The bar then gets no value, and the note on incomplete planning
 * stays hidden because it needs an explicit false.
 */
function ProjectRow({ project, summary }: DashboardRow) {
  const { t } = useTexts();
  // The hook runs once per project, which is why a row is a component: hooks can't be called
  // inside the map() over the rows.
  useRefreshStoredSummary(project.id, summary);
  return (
    <li>
      <Link to={`/projects/${project.id}`} className="grow">
        <span>{project.name}</span>
        <WorkDelivery projectId={project.id} />
        <ProgressBar value={summary?.overall.percent} />
        {summary?.overall.planningComplete === false && <small>{t('work.incomplete')}</small>}
      </Link>
    </li>
  );
}
