import type { EntityKind } from '../contracts/enumerations.ts';
import type { PhotoScope } from '../contracts/photos.ts';
import type { TraceKind } from '../contracts/routeTrace.ts';
import type { WorkObjectKind } from '../contracts/work.ts';
import type { ApiPath } from './apiPath.ts';

declare const isQueryKey: unique symbol;

/**
 * Identifies an answer in the query cache. Only the functions of this file can create a key, so that none is
 * misspelt.
 */
export type QueryKey = readonly [family: QueryFamily, ...place: unknown[]] & { readonly [isQueryKey]: true };

declare module '@tanstack/react-query' {
  interface Register {
    queryKey: QueryKey;
  }
}

/** The first part of a query key. Writes refresh whole families. */
export type QueryFamily =
  | 'admin-import-warnings'
  | 'admin-photo-storage'
  | 'auth'
  | 'cables-count'
  | 'cloud-config'
  | 'cloud-jobs'
  | 'comments'
  | 'company'
  | 'company-employees'
  | 'documents'
  | 'editing'
  | 'errorReports'
  | 'fullHistory'
  | 'history'
  | 'importApplication'
  | 'importEntries'
  | 'import-part'
  | 'kvz'
  | 'kvzs'
  | 'materials'
  | 'members'
  | 'missing-package'
  | 'muffe'
  | 'muffeComments'
  | 'muffen'
  | 'pairProposals'
  | 'objectDocumentSources'
  | 'objectSearch'
  | 'period-report'
  | 'photo-caption-local'
  | 'photo-policy'
  | 'photo-vault-gate'
  | 'photos'
  | 'photos-context'
  | 'photos-count'
  | 'planning'
  | 'project'
  | 'projectAudit'
  | 'project-imports'
  | 'project-map'
  | 'project-map-counts'
  | 'project-topology-package'
  | 'project-trash'
  | 'project-trash-preview'
  | 'projects'
  | 'quick-jump'
  | 'recognition'
  | 'reference'
  | 'remaining-work'
  | 'reserve-allocation'
  | 'reziz'
  | 'route-trace'
  | 'schacht'
  | 'schachts'
  | 'summary'
  | 'technicalChange'
  | 'technicalChanges'
  | 'topology'
  | 'users'
  | 'work'
  | 'work-people'
  | 'work-summary'
  | 'works';

/** The subject of a "reziz" query: cables, ducts, POPs or splice plans. */
export type RezizTopic =
  | 'bundle'
  | 'bundleList'
  | 'bundles'
  | 'cable'
  | 'cable-directory'
  | 'cableAllocations'
  | 'cableTubes'
  | 'ducts'
  | 'endpoint'
  | 'evs'
  | 'evs-options'
  | 'evsList'
  | 'evsPicker'
  | 'evsSelect'
  | 'freeTubes'
  | 'kvz-summary'
  | 'kvz-workspace'
  | 'kvzCables'
  | 'manual-range-context'
  | 'manual-reserve-range'
  | 'muffeChecklistCables'
  | 'objects'
  | 'plan'
  | 'planning-list'
  | 'planning-workspace'
  | 'plans'
  | 'pop'
  | 'popCables'
  | 'popComments'
  | 'popPlan'
  | 'popPlans'
  | 'popReserveTubes'
  | 'popTasks'
  | 'popTubes'
  | 'reserveTubes'
  | 'simple-path'
  | 'sourceDocs'
  | 'tasks';

/** One function for each kind of answer, so that all readers of a record share one cache entry. */
export const queryKeys = {
  /** Takes the key of a complete list, and returns the key for its first page. */
  firstPage: ([family, ...place]: QueryKey) => key(family, ...place, 'first page'),
  /** The signed-in user's `AuthSession`, or null after a sign-out. */
  session: () => key('auth'),

  projects: (userId: string, use: 'navigation' | 'field-work') => key('projects', use, userId),
  project: (projectId: string) => key('project', projectId),
  summary: (projectId: string) => key('summary', projectId),
  members: (projectId: string, page: number | 'all') => key('members', projectId, page),
  importWarnings: (projectId: string, kvzNumber = 'ALL') =>
    key('admin-import-warnings', projectId, kvzNumber),
  primaryDocument: (projectId: string) => key('documents', projectId, 'primary'),
  cablesCount: (projectId: string) => key('cables-count', projectId),
  mapCounts: (projectId: string) => key('project-map-counts', projectId),
  map: (projectId: string) => key('project-map', projectId),
  /** The position of a manhole. The map itself only shows manholes that contain a closure. */
  schachtPlace: (projectId: string, schachtId: string) => key('project-map', projectId, schachtId),
  topologyPackage: (projectId: string) => key('project-topology-package', projectId),
  /** Signal paths through an object, or through one tube or splice there. */
  routeTrace: (projectId: string, kind: TraceKind, objectId: string, tubeId = '', assignmentId = '') =>
    key('route-trace', projectId, kind, objectId, tubeId, assignmentId),
  quickJump: (what: 'objects' | 'cables', projectId: string) => key('quick-jump', what, projectId),

  workBoard: (projectId: string, query: string) => key('work', projectId, query),
  workPeople: (projectId: string) => key('work-people', projectId),
  popMilestone: (projectId: string, popId: string) => key('work', projectId, 'milestone', popId),
  workSummary: (projectId: string) => key('work-summary', projectId),
  remainingWork: (projectId: string, userId: string | undefined) => key('remaining-work', projectId, userId),
  remainingWorkAt: (projectId: string, userId: string | undefined, objectId: string) =>
    key('remaining-work', projectId, userId, objectId),
  ownTasks: (userId: string, projectIds: readonly string[] | undefined) =>
    key('work', 'mine', userId, projectIds),
  downloadableTasks: (projectId: string | undefined) => key('work', 'field-work', projectId),
  missingPackage: (projectId: string, ...place: readonly (string | undefined)[]) =>
    key('missing-package', projectId, ...place),

  kvz: (projectId: string, kvzId: string) => key('kvz', projectId, kvzId),
  schachts: (projectId: string, query: string) => key('schachts', projectId, query),
  schacht: (projectId: string, schachtId: string) => key('schacht', projectId, schachtId),
  muffe: (projectId: string, muffeId: string) => key('muffe', projectId, muffeId),
  /** The directions of a closure. */
  works: (projectId: string, muffeId: string, page: number) => key('works', projectId, muffeId, page),
  muffeComments: (path: ApiPath, page: number | 'count') => key('muffeComments', path, page),
  /** Cabinets or closures that a closure can be connected to. */
  targets: (type: 'KVZ' | 'MUFFE', projectId: string, query: string) =>
    key(type === 'KVZ' ? 'kvzs' : 'muffen', 'picker', projectId, query),
  /** The name of an object of which only the id is known. */
  chosenObject: (projectId: string, kind: string, objectId: string) =>
    key('objectSearch', projectId, kind, objectId),
  comments: (objectPath: ApiPath, page: number | 'preview' | 'all') => key('comments', objectPath, page),
  reziz: (topic: RezizTopic, ...place: readonly (string | number)[]) => key('reziz', topic, ...place),
  /** The splices of all approved plans, as tasks. */
  spliceTasks: (projectId: string) => key('planning', projectId, 'task-directory'),
  evsDirectory: (projectId: string) => key('planning', projectId, 'evs-directory'),
  referenceDocuments: (projectId: string) => key('documents', projectId, 'reference-directory'),
  projectComments: (projectId: string) => key('work', 'comments', projectId),
  pairProposals: (projectId: string, planId: string, page: number) =>
    key('pairProposals', projectId, planId, page),
  reserveAllocation: (path: ApiPath, ...cableToKvz: readonly string[]) =>
    key('reserve-allocation', path, ...cableToKvz),
  /** The company's stock. With a project, the answer marks the cables that belong to that project. */
  materials: (projectId = 'all') => key('materials', 'summary', projectId),

  /**
   * Data of the edit dialog for an object. Each form has a separate entry (`opening`), fetched when the form opens.
   */
  editInfo: (projectId: string, kind: EntityKind, objectId: string, opening = 'tools') =>
    key('editing', projectId, kind, objectId, opening),
  proposals: (planId: string, page: number | 'all') => key('editing', 'proposals', planId, page),
  history: (path: ApiPath) => key('history', path),
  activity: (projectId: string, query: string) => key('fullHistory', projectId, query),
  errorReports: (projectId: string, page: number | 'all', status: string) =>
    key('errorReports', projectId, page, status),
  technicalChanges: (projectId: string) => key('technicalChanges', projectId),
  technicalChange: (projectId: string, changeId: string) => key('technicalChange', projectId, changeId),
  documentsPresence: (projectId: string) => key('documents', projectId, 'presence'),
  objectSources: (projectId: string, kind: EntityKind, objectId: string, page: number) =>
    key('objectDocumentSources', projectId, kind, objectId, page),
  objectSearch: (path: ApiPath) => key('objectSearch', path.split('/')[2], path),

  /** The company's imports of projects. */
  projectImports: () => key('project-imports'),
  /** Data of an import that isn't part of its session. Only valid for this version and model of the import. */
  importPart: (path: ApiPath, version: number, modelHash: string) =>
    key('import-part', path, version, modelHash),

  documents: (projectId: string, page: number | 'all') => key('documents', projectId, 'list', page),
  document: (projectId: string, documentId: string) => key('documents', projectId, documentId),
  /** Data that belongs to one document: regions, draft, versions or a comparison. */
  documentPart: (projectId: string, path: ApiPath) => key('documents', projectId, 'part', path),
  importEntries: (projectId: string, path: ApiPath) => key('importEntries', projectId, path),
  /** The recognition runs of a document. */
  analyses: (projectId: string, documentId: string, page: number) =>
    key('recognition', projectId, 'runs', documentId, page),
  /** One recognition run, or its results. */
  analysis: (projectId: string, path: ApiPath) => key('recognition', projectId, path),
  derivedTopology: (projectId: string, path: ApiPath) => key('topology', projectId, path),
  referenceData: (projectId: string, path: ApiPath) => key('reference', projectId, path),
  /** `item` is the id of a single entry that a form edits, whichever page of the list contains it. */
  importApplication: (projectId: string, path: ApiPath, item = '') =>
    key('importApplication', projectId, path, item),
  /** Owners, sources, proposals, splice units and tasks of splice planning. */
  splicePlanning: (projectId: string, path: ApiPath) => key('planning', projectId, path),
  projectAudit: (projectId: string, path: ApiPath) => key('projectAudit', projectId, path),

  photos: (place: PhotoPlace, page: number, filter: string) =>
    key('photos', ...listPlace(place), page, filter),
  photosCount: (place: PhotoPlace) => key('photos-count', ...listPlace(place)),
  photoContext: (place: PhotoPlace, scope: PhotoScope | undefined) =>
    key('photos-context', ...listPlace(place), scope),
  photoPolicy: (userId: string) => key('photo-policy', userId),
  storedCaption: (userId: string) => key('photo-caption-local', userId),
  photoVaultGate: (userId: string) => key('photo-vault-gate', userId),
  photoStorage: () => key('admin-photo-storage'),

  company: (userId: string) => key('company', userId),
  employees: (page: number | 'all', search: string) => key('company-employees', 'admin', page, search),
  colleagues: (page: number) => key('company-employees', 'colleagues', page),
  users: (page: number) => key('users', page),
  cloudConfig: () => key('cloud-config'),
  cloudJobs: () => key('cloud-jobs'),
  /** The work done in a project between two dates. */
  periodReport: (projectId: string, dateFrom: string, dateTo: string) =>
    key('period-report', projectId, dateFrom, dateTo),
  trash: (page: number | 'all') => key('project-trash', page),
  trashPreview: (projectId: string) => key('project-trash-preview', projectId),
};

/**
 * A key that matches all entries of a family, or those that begin with `place`: `queryFamily('photos', projectId)`.
 */
export function queryFamily(family: QueryFamily, ...place: readonly string[]): QueryKey {
  return key(family, ...place);
}

interface PhotoPlace {
  readonly projectId: string;
  readonly kind: WorkObjectKind;
  readonly objectId: string;
}

function listPlace({ projectId, kind, objectId }: PhotoPlace) {
  return [projectId, kind, objectId];
}

function key(family: QueryFamily, ...place: readonly unknown[]): QueryKey {
  return [family, ...place] as const as QueryKey;
}
