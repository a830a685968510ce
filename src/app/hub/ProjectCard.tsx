import { nameProjectStatus } from '../../core/display/nameState.ts';
import { ObjectCard } from '../../core/ui/ObjectCard.tsx';
import { ProgressBar } from '../../core/ui/ProgressBar.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useWorkSummary } from '../../field-work/useWorkSummary.ts';
import type { NavigationProject } from '../../offline/hooks/useNavigationProjects.ts';
import { WorkDelivery } from '../../offline/ui/WorkDelivery.tsx';
import { useTexts } from '../../translations/useTexts.ts';

export function ProjectCard({ project }: { readonly project: NavigationProject }) {
  const { t } = useTexts();
  const summary = useWorkSummary(project.id);
  const { status = 'ACTIVE', preparation } = project;
  const isPartial = preparation && !preparation.complete;
  return (
    <ObjectCard
      title={project.name ?? ''}
      description={project.locality}
      to={`/projects/${project.id}`}
      status={status}
      statusLabel={nameProjectStatus(status)}
      delivery={<WorkDelivery projectId={project.id} />}
    >
      {isPartial && <small>{t('deviceOffline.partialData')}</small>}
      <div className="project-state">
        <ProgressBar value={summary.data?.overall.percent} />
        {summary.data?.overall.planningComplete === false && <small>{t('work.incomplete')}</small>}
      </div>
      {summary.error && <QueryState query={summary} />}
    </ObjectCard>
  );
}
