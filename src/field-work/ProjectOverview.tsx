import { Download } from 'lucide-react';
import { Link } from 'react-router';
import type { User } from '../core/contracts/accounts.ts';
import type { Project } from '../core/contracts/projects.ts';
import { nameProjectStatus } from '../core/display/nameState.ts';
import { MenuGrid } from '../core/ui/MenuGrid.tsx';
import { MenuList } from '../core/ui/MenuList.tsx';
import { ObjectHeader } from '../core/ui/ObjectHeader.tsx';
import { QueryState } from '../core/ui/QueryState.tsx';
import { WorkDelivery } from '../offline/ui/WorkDelivery.tsx';
import { useTexts } from '../translations/useTexts.ts';
import { ProjectQuickSearch } from './ProjectQuickSearch.tsx';
import './projectOverview.css';
import { crewTools } from './projectTools.ts';
import { ROADMAP_MODULES } from './roadmapModules.ts';
import { useProjectTiles } from './useProjectTiles.ts';
import { useWorkSummary } from './useWorkSummary.ts';

interface Props {
  readonly projectId: string;
  readonly user: User;
  /** The server's record, or the project's data from the package. */
  readonly project?: Partial<Project>;
}

/** The overview of one project: its state, a quick search for objects, and tiles for its areas. */
export function ProjectOverview({ projectId, user, project }: Props) {
  const { t, tFirst } = useTexts();
  const summary = useWorkSummary(projectId);
  const tiles = useProjectTiles(projectId, user, summary.data);
  const roadmapTiles = ROADMAP_MODULES.filter(({ isForAdmins }) => !isForAdmins || user.role === 'ADMIN').map(
    ({ slug, icon }) => ({
      key: slug,
      to: `/projects/${projectId}/module/${slug}`,
      label: tFirst([`screenNav.modules.${slug}.title`]) ?? slug,
      badge: t('screenNav.projectTiles.comingSoon'),
      icon,
      accent: 'muted' as const,
    }),
  );
  return (
    <>
      {project && <Passport projectId={projectId} project={project} summary={summary} />}
      <ProjectQuickSearch projectId={projectId} />
      <section className="tile-section">
        <h2>{t('screenNav.projectTiles.workingHeading')}</h2>
        <MenuGrid items={tiles} />
        {user.role !== 'ADMIN' && (
          <MenuList
            items={crewTools.map(([section, label, icon]) => ({
              to: `/projects/${projectId}/${section}`,
              label: t(label),
              icon,
            }))}
          />
        )}
      </section>
      <section className="tile-section">
        <h2>{t('screenNav.projectTiles.roadmapHeading')}</h2>
        <MenuGrid items={roadmapTiles} />
      </section>
    </>
  );
}

interface PassportProps {
  readonly projectId: string;
  readonly project: Partial<Project>;
  readonly summary: ReturnType<typeof useWorkSummary>;
}

function Passport({ projectId, project, summary }: PassportProps) {
  const { t } = useTexts();
  const { name, locality, description, status } = project;
  return (
    <ObjectHeader
      eyebrow={t('overview')}
      title={name}
      subtitle={locality}
      status={status ?? 'ACTIVE'}
      statusLabel={status && nameProjectStatus(status)}
      progress={summary.data?.overall.percent ?? null}
      delivery={<WorkDelivery projectId={projectId} />}
      actions={
        <Link to={`/offline?project=${projectId}`} className="button primary">
          <Download size={20} aria-hidden />
          {t('screenNav.projectTiles.prepareOffline')}
        </Link>
      }
    >
      {description && <p>{description}</p>}
      <p className="planning-note">
        {summary.data?.overall.planningComplete === false && (
          <span className="badge pending">{t('work.incomplete')}</span>
        )}
      </p>
      {summary.error && <QueryState query={summary} />}
    </ObjectHeader>
  );
}
