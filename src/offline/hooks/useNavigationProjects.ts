import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { collectAllPages } from '../../core/api/collectAllPages.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { Project } from '../../core/contracts/projects.ts';
import type { PackagePreparation, StoredPackage } from '../offlineTypes.ts';
import { type OfflineAwareResult, useOfflineAwareQuery } from './useOfflineAwareQuery.ts';

/** A project that one can go to; one that comes from the device tells how much of it is there. */
export type NavigationProject = StoredPackage['project'] & { readonly preparation?: PackagePreparation };

/** The projects that every hub screen leads to. */
export function useNavigationProjects(user: {
  readonly id: string;
}): OfflineAwareResult<NavigationProject[]> {
  return useOfflineAwareQuery<NavigationProject[]>(
    queryKeys.projects(user.id, 'navigation'),
    ({ signal }) => fetchProjects(signal),
    ({ packages }) => packages.map(({ project, preparation }) => ({ ...project, preparation })),
  );
}

async function fetchProjects(signal: AbortSignal): Promise<Project[]> {
  const rows = await collectAllPages(apiPath`/projects`, 'items', (page) => apiFetch(page, { signal }));
  return z.array(Project).parse(rows);
}
