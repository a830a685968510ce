import type { QueryClient } from '@tanstack/react-query';
import type { ApiPath } from '../core/api/apiPath.ts';
import type { WorkObjectKind } from '../core/contracts/work.ts';

/**
 * The entries of the query cache, one function a family, so that every reader of a record means the same entry. The
 * family's name comes first: writes refresh by it.
 */
export const queryKeys = {
  project: (projectId: string) => ['project', projectId],
  summary: (projectId: string) => ['summary', projectId],
  members: (projectId: string, page: number) => ['members', projectId, page],
  users: (page: number) => ['users', page],
  kvz: (projectId: string, kvzId: string) => ['kvz', projectId, kvzId],
  comments: (kvzPath: ApiPath, page: number | 'preview') => ['comments', kvzPath, page],
  photosCount: (projectId: string, kind: WorkObjectKind, objectId: string) => [
    'photos-count',
    projectId,
    kind,
    objectId,
  ],
  importWarnings: (projectId: string, kvzNumber = 'ALL') => ['admin-import-warnings', projectId, kvzNumber],
  /** The company's stock, or what of it one project uses. */
  materials: (projectId = 'all') => ['materials', 'summary', projectId],
  /** Cables, ducts, POPs and splice plans. A write refreshes them by the topic. */
  reziz: (topic: RezizTopic, ...place: readonly (string | number)[]) => ['reziz', topic, ...place],
};

/** What a "reziz" query is about. */
export type RezizTopic =
  | 'cable'
  | 'evs'
  | 'evsList'
  | 'evsPicker'
  | 'evsSelect'
  | 'freeTubes'
  | 'kvz-summary'
  | 'kvzCables'
  | 'plan'
  | 'planAvailableCables'
  | 'plans'
  | 'pop'
  | 'popCables'
  | 'popComments'
  | 'popPlan'
  | 'popPlanCables'
  | 'popPlans'
  | 'popReserveTubes'
  | 'popTasks'
  | 'popTubes'
  | 'reserveTubes'
  | 'sourceDocs'
  | 'tasks';

export type QueryFamily =
  | 'comments'
  | 'history'
  | 'kvz'
  | 'kvzs'
  | 'materials'
  | 'members'
  | 'muffe'
  | 'muffeComments'
  | 'muffen'
  | 'objectSearch'
  | 'project'
  | 'projects'
  | 'reziz'
  | 'schacht'
  | 'schachts'
  | 'summary'
  | 'work'
  | 'work-summary'
  | 'works';

const projectFamilies: readonly QueryFamily[] = [
  'project',
  'projects',
  'kvz',
  'kvzs',
  'summary',
  'comments',
  'history',
  'members',
  'work',
  'work-summary',
];

/** What shows manholes, closures and the connections between them, by name or number. */
const networkFamilies: readonly QueryFamily[] = [
  'schachts',
  'schacht',
  'muffen',
  'muffe',
  'works',
  'muffeComments',
  'history',
  'reziz',
  'objectSearch',
  'work',
  'work-summary',
];

/** After a write to a project, its members, a cabinet or its comments. Done when all that is shown is fresh. */
export function refreshProjectQueries(cache: QueryClient): Promise<void> {
  return refreshQueryFamilies(cache, projectFamilies);
}

/** After a write to a manhole or a closure; without families, after one that adds, names or connects them. */
export async function refreshQueryFamilies(
  cache: QueryClient,
  families: readonly QueryFamily[] = networkFamilies,
): Promise<void> {
  await Promise.all(families.map((family) => cache.invalidateQueries({ queryKey: [family] })));
}
