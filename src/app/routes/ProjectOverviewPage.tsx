import { useParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import { ProjectOverview } from '../../field-work/ProjectOverview.tsx';
import { LocalDataBanner } from '../../offline/ui/LocalDataBanner.tsx';
import { useNavigationProjects } from '../../offline/useNavigationProjects.ts';

/** Stands in for the project page: the overview, with the other sections to come. */
export function ProjectOverviewPage({ user }: { readonly user: User }) {
  const { id = '', section } = useParams();
  const projects = useNavigationProjects(user);
  if (section !== undefined && section !== 'overview') return <ComingScreen />;
  return (
    <>
      <LocalDataBanner />
      <ProjectOverview
        projectId={id}
        user={user}
        project={projects.data?.find((project) => project.id === id)}
      />
    </>
  );
}
