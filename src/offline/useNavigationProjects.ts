import { z } from 'zod';
import { apiPath } from '../core/api/apiPath.ts';
import { collectAllPages } from '../core/api/collectAllPages.ts';
import { Project } from '../core/contracts/projects.ts';
import type { PackagePreparation, StoredPackage } from './offlineTypes.ts';
import { type OfflineAwareResult, useOfflineAwareQuery } from './useOfflineAwareQuery.ts';

/** A project that one can go to; one that comes from the device tells how much of it is there. */
export type NavigationProject = StoredPackage['project'] & { readonly preparation?: PackagePreparation };

/** The projects that every hub screen leads to. */
export function useNavigationProjects(user: {
  readonly id: string;
}): OfflineAwareResult<NavigationProject[]> {
  return useOfflineAwareQuery<NavigationProject[]>(
    ['projects', 'navigation', user.id],
    async () => z.array(Project).parse(await collectAllPages(apiPath`/projects`)),
    ({ packages }) => packages.map(({ project, preparation }) => ({ ...project, preparation })),
  );
}
