import type { QueryFamily, RezizTopic } from './queryKeys.ts';

const networkFamilies = [
  'schachts',
  'schacht',
  'muffen',
  'muffe',
  'works',
  'muffeComments',
  'history',
  'editing',
  'reziz',
  'objectSearch',
  'work',
  'work-summary',
] as const;

const projectFamilies = [
  'project',
  'projects',
  'kvz',
  'kvzs',
  'summary',
  'comments',
  'history',
  'editing',
  'members',
  'work',
  'work-summary',
] as const;

/**
 * The query families that a screen shows beside what it changes. After each kind of write and delivery, these are
 * refetched at once, while all other data is only marked as stale.
 */
export const refreshTable = {
  /** A project, its members, a cabinet or its comments. */
  project: projectFamilies,
  /** The cassettes in a cabinet, which are taken from the company's stock. */
  cabinetCassettes: [...projectFamilies, 'materials'],
  /**
   * An import that hasn't created its project yet. Its other data is refetched by itself, since the keys of these
   * queries contain the import's version.
   */
  projectImport: ['project-imports'],
  /** A project created by an import. */
  importedProject: ['projects', 'work-summary', 'project-imports'],
  /** An added or renamed manhole or closure, or a connection between them. */
  network: networkFamilies,
  /** A cabinet, manhole, closure or POP created by network planning. */
  plannedObject: [...networkFamilies, 'kvz', 'kvzs', 'remaining-work'],
  /** Data recorded at a closure or its cables, which other closures and cabinets show, too. */
  closure: ['muffe', 'works', 'history', 'reziz', 'materials', 'kvz'],
  closureComment: ['muffeComments', 'history'],
  coordinates: ['project-map', 'kvz', 'schacht', 'muffe', 'reziz', 'editing'],
  /** The assignee of an object, or the progress of a POP. */
  workBoard: ['work', 'work-summary'],
  /**
   * A cable, duct, POP or splice plan. Also refreshes "reziz" topics, depending on the path (`rezizTopicsByPath`).
   */
  fibre: [
    'muffe',
    'works',
    'muffen',
    'history',
    'editing',
    'muffeComments',
    'planning',
    'pairProposals',
    'route-trace',
  ],
  /**
   * Refreshed in addition to `fibre` after writes to cables: cabinets report missing markers and labels of their
   * cables.
   */
  cable: ['materials', 'kvz'],
  newCable: ['remaining-work', 'work-summary'],
  /** The progress of a splice. */
  spliceWork: ['planning', 'work', 'work-summary', 'reziz', 'muffe', 'history', 'route-trace'],
  /** The tubes that an approved plan splices, or which of its splices wait for a cabinet. */
  splicePlan: [
    'reziz',
    'planning',
    'reserve-allocation',
    'muffe',
    'history',
    'editing',
    'work-summary',
    'route-trace',
  ],
  /** A document, its regions or its import draft. */
  document: [
    'documents',
    'importEntries',
    'objectDocumentSources',
    'fullHistory',
    'recognition',
    'importApplication',
  ],
  recognition: ['recognition', 'documents', 'importEntries', 'topology', 'reference', 'importApplication'],
  reference: ['reference', 'topology'],
  /** A decision on connections that a recognition run has derived from a document. */
  derivedTopology: ['topology', 'projectAudit', 'importApplication'],
  importApplication: ['importApplication'],
  account: ['company-employees', 'users'],
  company: ['company', 'auth'],
  password: ['auth'],
  photoStorage: ['admin-photo-storage'],
  photoCaption: ['photo-policy'],
  /** The company's drums and cassettes. */
  stock: ['materials'],
  cloud: ['cloud-config', 'cloud-jobs'],
  /** A project that was moved to the trash or restored. */
  trash: ['project-trash', 'project-trash-preview', 'projects'],
  /** Field work that a device has delivered. */
  delivery: [
    'projects',
    'project-map',
    'work-summary',
    'work',
    'remaining-work',
    'photos-count',
    'route-trace',
    'materials',
    'kvz',
    'muffe',
    'works',
    'reziz',
    'planning',
    'comments',
    'muffeComments',
    'history',
  ],
  /** A photo, or the removal of a photo, that a device has delivered. */
  photoDelivery: ['photos'],
} as const satisfies Readonly<Record<string, readonly QueryFamily[]>>;

/**
 * Records that devices store for offline work. After an online write to one of these, the user's device refreshes
 * its copy.
 */
export const storedOnDevices: readonly QueryFamily[] = ['project', 'kvz', 'muffe', 'muffeComments', 'work'];

/** Families that a correction can't change. Every correction refreshes all others. */
export const untouchedByCorrections: readonly QueryFamily[] = ['auth', 'objectDocumentSources', 'documents'];

/** The map shows the objects of these lists, with their state and latest comments. */
const map = ['project-map', 'project-map-counts'] as const;

/** Refreshing the family on the left also refreshes those on the right, such as the count of a list. */
export const alsoRefreshed: Partial<Readonly<Record<QueryFamily, readonly QueryFamily[]>>> = {
  photos: ['photos-count'],
  reziz: ['cables-count', ...map],
  kvzs: map,
  muffen: map,
  schachts: map,
  muffeComments: map,
  'project-map': ['project-map-counts'],
};

/** The topics in which planning shows splice plans. Every write to a plan refreshes these, too. */
export const planningTopics: readonly RezizTopic[] = ['planning-workspace', 'evs-options'];

/**
 * The "reziz" topics that a write changes, by its path; all topics if no pattern matches. The first match counts,
 * so patterns for POPs come before those that POPs share with closures.
 */
export const rezizTopicsByPath: readonly (readonly [RegExp, readonly RezizTopic[]])[] = [
  [
    /\/pop-splice-plans\/.*\/assignments(\/[^/]+)?$/,
    ['popPlan', 'popTasks', 'popTubes', 'popReserveTubes', 'evsPicker'],
  ],
  [
    /\/pop-splice-plans\/.*\/auto-assign\//,
    ['popPlan', 'popTasks', 'popTubes', 'popReserveTubes', 'evsList', 'evsSelect', 'evs', 'evsPicker'],
  ],
  [/\/pop-splice-plans\/.*\/reserves(\/[^/]+)?$/, ['popPlan', 'popTubes', 'popReserveTubes']],
  [/\/pop-splice-plans\/.*\/cables\/[^/]+$/, ['popPlan', 'popTubes', 'popReserveTubes']],
  [/\/pop-splice-plans\/.*\/(approve|withdraw)$/, ['pop', 'popPlans', 'popPlan', 'popTasks', 'evs']],
  [/\/pop-splice-plans\/.*\/revisions$/, ['popPlans', 'popPlan']],
  [/\/pop-splice-plans\//, ['popPlan']],
  [/\/pops\/[^/]+\/splice-plans$/, ['popPlans']],
  [/\/pops\/[^/]+\/comments(\/[^/]+)?$/, ['popComments']],
  [/\/pops\/[^/]+\/evs(\/[^/]+)?$/, ['evsList', 'evsSelect', 'evs', 'evsPicker']],
  [/\/source-documents/, ['sourceDocs']],
  [/\/splice-assignments\//, ['plan', 'tasks', 'pop', 'popPlan', 'popTasks', 'evs']],
  [/\/splice-plans\/[^/]+\/(assignments|reserves)/, ['plan', 'tasks', 'freeTubes', 'reserveTubes']],
  [/\/splice-plans\/[^/]+\/cables/, ['plan', 'tasks', 'freeTubes', 'reserveTubes']],
  [/\/splice-plans\/[^/]+$/, ['plan']],
];
