import { useParams, useSearchParams } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { nameProjectStatus } from '../../core/display/nameState.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useBriefly } from '../../core/ui/useBriefly.ts';
import { ConstructionStatusBadge } from '../../editing/ConstructionStatusBadge.tsx';
import { openSection } from '../../editing/openSection.ts';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { ProjectOverview } from '../../field-work/ProjectOverview.tsx';
import { ImportWarningsPanel } from './ImportWarningsPanel.tsx';
import { ProjectPanel } from './ProjectPanel.tsx';
import { projectSections } from './projectSections.ts';
import { useImportWarnings } from './useImportWarnings.ts';
import { useProject, useProjectSummary } from './useProject.ts';

/** The online page of a project: an overview, or one of its sections. */
export function ProjectScreen({ user }: { readonly user: User }) {
  const { id: projectId = '', section: routeSection } = useParams();
  const [parameters] = useSearchParams();
  const asked = routeSection ?? (parameters.get('tab') || 'overview');
  const query = useProject(projectId);
  const summary = useProjectSummary(projectId, query.isSuccess);
  const warnings = useImportWarnings(projectId, undefined, user.role === 'ADMIN' && asked === 'overview');
  const project = useShownRecord(query);
  // Waits briefly for the import warnings: they are shown above the project, and would move it if they appeared
  // later.
  const isWaitingForWarnings = useBriefly(project !== undefined && warnings.isLoading);
  if (!project) return <QueryState query={query} />;
  if (isWaitingForWarnings) return <LoadingState />;

  const section = openSection(projectSections, asked, user.role);
  if (section instanceof ApiError) return <ErrorAlert error={section} />;
  if (section === 'overview') {
    return (
      <>
        {user.role === 'ADMIN' && <ImportWarningsPanel projectId={projectId} />}
        <ProjectOverview projectId={projectId} user={user} project={project} />
        <QueryState query={query} />
      </>
    );
  }
  return (
    <>
      <PageHeader
        title={project.name}
        description={project.locality}
        actions={<ConstructionStatusBadge value={project.status} label={nameProjectStatus(project.status)} />}
      />
      <ProjectPanel section={section} project={project} summary={summary} user={user} />
      <QueryState query={query} />
    </>
  );
}
