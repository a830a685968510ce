import type { User } from '../../core/contracts/accounts.ts';
import type { Project } from '../../core/contracts/projects.ts';
import { PlanningUI, ProjectAuditUI, ProjectDocuments } from '../../documents/onDemand.ts';
import { ActivityHistory } from '../../editing/history/ActivityHistory.tsx';
import { RemainingWorkList } from '../../field-work/remaining/RemainingWorkList.tsx';
import { BundleList } from '../bundles/BundleList.tsx';
import { PopListSection } from '../pop/PopListSection.tsx';
import { SchachtList } from '../schacht/SchachtList.tsx';
import { SpliceTaskDirectory } from '../splices/SpliceTaskDirectory.tsx';
import { WorkBoard } from '../work/WorkBoard.tsx';
import { TechnicalChangesPanel } from './changes/TechnicalChangesPanel.tsx';
import { CableDirectory } from './directories/CableDirectory.tsx';
import { EvsDirectory } from './directories/EvsDirectory.tsx';
import { ProjectComments } from './directories/ProjectComments.tsx';
import { ReferenceDirectory } from './directories/ReferenceDirectory.tsx';
import { KvzSummary, type SummaryQuery } from './KvzSummary.tsx';
import { NewKvzLink } from './NewKvzLink.tsx';
import { ProjectMembers } from './ProjectMembers.tsx';
import { ProjectSettings } from './ProjectSettings.tsx';
import { ProjectToolsMenu } from './ProjectToolsMenu.tsx';
import type { ProjectSection } from './projectSections.ts';
import { ErrorReportCenter } from './reports/ErrorReportCenter.tsx';

interface Props {
  readonly section: Exclude<ProjectSection, 'overview'>;
  readonly project: Project;
  readonly summary: SummaryQuery;
  readonly user: User;
}

/** The content of a section of the project page, below the heading. */
export function ProjectPanel({ section, project, summary, user }: Props) {
  const projectId = project.id;
  const isAdmin = user.role === 'ADMIN';
  switch (section) {
    case 'tools':
      return <ProjectToolsMenu projectId={projectId} isAdmin={isAdmin} />;
    case 'kvz':
      return (
        <>
          <div className="list-tools">
            <KvzSummary summary={summary} />
            {isAdmin && <NewKvzLink projectId={projectId} />}
          </div>
          <RemainingWorkList projectId={projectId} kind="Kvz" />
        </>
      );
    case 'muffen':
      return <RemainingWorkList projectId={projectId} kind="Muffe" />;
    case 'popEvs':
      return <PopListSection projectId={projectId} user={user} />;
    case 'work.title':
      return <WorkBoard projectId={projectId} user={user} />;
    case 'schachts':
      return <SchachtList projectId={projectId} />;
    case 'bundles':
      return <BundleList projectId={projectId} user={user} />;
    case 'members':
      return <ProjectMembers projectId={projectId} />;
    case 'projectSettings':
      return <ProjectSettings project={project} />;
    case 'projectAudit.section':
      return <ProjectAuditUI projectId={projectId} />;
    case 'planning':
      return <PlanningUI projectId={projectId} admin={isAdmin} />;
    case 'documents':
      return <ProjectDocuments projectId={projectId} user={user} />;
    case 'history':
      return <ActivityHistory projectId={projectId} />;
    case 'reports':
      return <ErrorReportCenter projectId={projectId} admin={isAdmin} />;
    case 'technicalChanges':
      return <TechnicalChangesPanel projectId={projectId} />;
    case 'comments':
      return <ProjectComments projectId={projectId} />;
    case 'cables':
      return <CableDirectory projectId={projectId} />;
    case 'splices':
      return <SpliceTaskDirectory projectId={projectId} />;
    case 'evs':
      return <EvsDirectory projectId={projectId} />;
    case 'reference':
      return <ReferenceDirectory projectId={projectId} />;
  }
}
