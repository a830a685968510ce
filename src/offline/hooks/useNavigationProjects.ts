import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { Project } from '../../core/contracts/projects.ts';
import { compareNames } from '../../core/display/naturalCompare.ts';
import type { PackageProgress, StoredPackage } from '../offlineTypes.ts';
import { type OfflineAwareResult, useOfflineAwareQuery } from './useOfflineAwareQuery.ts';
import { useRefreshStoredProjects } from './useRefreshStoredData.ts';

/**
 * A project that the user can open. Only projects from the device have `preparation`: how much of them is stored.
 */
export type NavigationProject = StoredPackage['project'] & { readonly preparation?: PackageProgress };

/** Sorts the server's list like the device's packages, since the server guarantees no order. */
const sortProjects = (projects: Project[]) => projects.toSorted(compareNames);

/** The projects for the home screen and the lists of projects. */
export function useNavigationProjects(user: {
  readonly id: string;
}): OfflineAwareResult<NavigationProject[]> {
  const projects = useOfflineAwareQuery(
    {
      ...readAllQuery(queryKeys.projects(user.id, 'navigation'), apiPath`/projects`, Project),
      select: sortProjects,
    },
    ({ packages }) => packages.map(({ project, preparation }) => ({ ...project, preparation })),
  );
  useRefreshStoredProjects(projects.data);
  return projects;
}
