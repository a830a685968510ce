import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { Project } from '../../core/contracts/projects.ts';
import { compareNames } from '../../core/display/naturalCompare.ts';
import type { PackageProgress, StoredPackage } from '../offlineTypes.ts';
import { useFollowedProjects } from './useFollowedList.ts';
import { type OfflineAwareResult, useOfflineAwareQuery } from './useOfflineAwareQuery.ts';

/** A project that one can go to; one that comes from the device tells how much of it is there. */
export type NavigationProject = StoredPackage['project'] & { readonly preparation?: PackageProgress };

/** Sorts the server's list as the device's packages are sorted, since the server promises no order. */
const sortProjects = (projects: Project[]) => projects.toSorted(compareNames);

/** The projects that every hub screen leads to. */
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
  useFollowedProjects(projects.data);
  return projects;
}
