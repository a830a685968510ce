import type { Sections } from '../../editing/openSection.ts';

/**
 * Bookmarks contain these names, so they can't be renamed. The two names with a dot are also the keys of their
 * titles.
 */
export const projectSections = {
  overview: 'everybody',
  comments: 'everybody',
  cables: 'everybody',
  splices: 'everybody',
  tools: 'everybody',
  evs: 'administrators',
  reference: 'administrators',
  kvz: 'everybody',
  'work.title': 'everybody',
  schachts: 'everybody',
  muffen: 'everybody',
  bundles: 'everybody',
  'projectAudit.section': 'administrators',
  planning: 'everybody',
  documents: 'everybody',
  popEvs: 'everybody',
  members: 'administrators',
  projectSettings: 'administrators',
  history: 'everybody',
  reports: 'everybody',
  technicalChanges: 'administrators',
} as const satisfies Sections<string>;

export type ProjectSection = keyof typeof projectSections;
