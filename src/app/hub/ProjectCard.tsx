import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { ObjectCard } from '../../core/ui/ObjectCard.tsx';
import { ProgressBar } from '../../core/ui/ProgressBar.tsx';
import { useWorkSummary } from '../../field-work/useWorkSummary.ts';
import type { NavigationProject } from '../../offline/hooks/useNavigationProjects.ts';
import { useTexts } from '../../translations/useTexts.ts';

export function ProjectCard({ project }: { readonly project: NavigationProject }) {
  const { t } = useTexts();
  const { data: summary, error } = useWorkSummary(project.id);
  const { status = 'ACTIVE', preparation } = project;
  const isPartial = preparation && !preparation.complete;
  return (
    <ObjectCard
      title={project.name ?? ''}
      description={project.locality}
      to={`/projects/${project.id}`}
      status={status}
      statusLabel={t(status === 'ACTIVE' ? 'active' : 'archived')}
    >
      {isPartial && <small>{t('deviceOffline.partialData')}</small>}
      <ProgressBar value={summary?.overall.percent} />
      <small className="planning-note">
        {summary?.overall.planningComplete === false && t('work.incomplete')}
      </small>
      {error && <ErrorState error={error} />}
    </ObjectCard>
  );
}
