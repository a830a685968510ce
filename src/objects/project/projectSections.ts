import type { Sections } from '../../editing/openSection.ts';

/** Two names with a dot are also the keys of their titles; addresses of old bookmarks hold them. */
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
