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

/** What each write and each delivery changes on the server, so that it is read anew. */
export const refreshTable = {
  /** A project, its members, a cabinet or its comments. */
  project: projectFamilies,
  /** The cassettes in a cabinet, which come out of the company's stock. */
  cabinetCassettes: [...projectFamilies, 'materials'],
  /** A file that is about to become a project. What shows of it is read anew with its version. */
  projectImport: ['project-imports'],
  /** A project that an import has created. */
  importedProject: ['projects', 'work-summary', 'project-imports'],
  /** A manhole or a closure that is added or renamed, or a connection between them. */
  network: networkFamilies,
  /** A cabinet, manhole, closure or POP that network planning creates. */
  plannedObject: [...networkFamilies, 'kvz', 'kvzs', 'remaining-work'],
  /** What is recorded at a closure or at its cables, which other closures and cabinets show too. */
  closure: ['muffe', 'works', 'history', 'reziz', 'materials', 'kvz'],
  closureComment: ['muffeComments', 'history'],
  coordinates: ['project-map', 'kvz', 'schacht', 'muffe', 'reziz', 'editing'],
  /** Who works on an object, and how far a POP is. */
  workBoard: ['work', 'work-summary'],
  /** A cable, a duct, a POP or a splice plan; and "reziz", of which the path says more. */
  fibre: ['muffe', 'works', 'muffen', 'history', 'editing', 'muffeComments', 'planning', 'route-trace'],
  /** Cabinets complain about markers and labels that are missing at their cables. */
  cable: ['materials', 'kvz'],
  newCable: ['remaining-work', 'work-summary'],
  /** What is done of a splice. */
  spliceWork: ['planning', 'work', 'work-summary', 'reziz', 'muffe', 'history', 'route-trace'],
  /** Which tubes a plan in force splices, or which of its splices wait for a cabinet. */
  splicePlan: ['reziz', 'planning', 'reserve-allocation', 'muffe', 'history', 'work-summary', 'route-trace'],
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
  /** A decision on what a run derives from a document. */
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
  /** A project that has gone to the trash or come back. */
  trash: ['project-trash', 'project-trash-preview', 'projects'],
  /** Field work that has arrived. */
  delivery: [
    'projects',
    'project-map',
    'work-summary',
    'work',
    'remaining-work',
    'photos-count',
    'route-trace',
    'materials',
  ],
  /** A photo or the removal of one that has arrived. */
  photoDelivery: ['photos'],
} as const satisfies Readonly<Record<string, readonly QueryFamily[]>>;

/**
 * Records that devices take along for work without a network. Whoever changes one of these online has the copy on his device
 * renewed, too.
 */
export const storedOnDevices: readonly QueryFamily[] = ['project', 'kvz', 'muffe', 'muffeComments', 'work'];

/** What a correction can't change. Everything else is read anew after one, whatever its kind. */
export const untouchedByCorrections: readonly QueryFamily[] = ['auth', 'objectDocumentSources', 'documents'];

/** The map names what these lists name, with its state and its newest comments. */
const map = ['project-map', 'project-map-counts'] as const;

/** What is read anew with a list: its count, and the map. */
export const readWithList: Partial<Readonly<Record<QueryFamily, readonly QueryFamily[]>>> = {
  photos: ['photos-count'],
  reziz: ['cables-count', ...map],
  kvzs: map,
  muffen: map,
  schachts: map,
  muffeComments: map,
  'project-map': ['project-map-counts'],
};

/** Where planning shows a splice plan: any write to one changes them, too. */
export const planningTopics: readonly RezizTopic[] = ['planning-workspace', 'evs-options'];

/**
 * Which "reziz" topics a write changes, by its path; without a line it is all of them. The first that matches counts: what
 * POPs have of their own comes before what they share with closures.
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
  [/\/splice-plans\/[^/]+\/cables/, ['plan', 'tasks', 'freeTubes', 'reserveTubes', 'planAvailableCables']],
  [/\/splice-plans\/[^/]+$/, ['plan']],
];
