import type { Sections } from '../../editing/openSection.ts';

export const muffeSections = {
  checklist: 'everybody',
  'splice-map': 'everybody',
  works: 'everybody',
  trace: 'everybody',
  photos: 'everybody',
  comments: 'everybody',
  details: 'administrators',
  history: 'everybody',
} as const satisfies Sections<string>;

export type MuffeSection = keyof typeof muffeSections;

const sectionByTab: ReadonlyMap<string | null, MuffeSection> = new Map([
  ['installation', 'checklist'],
  ['splice', 'splice-map'],
  ['comments', 'comments'],
  ['history', 'history'],
]);

/**
 * The section that the address requests: any section by its path, some also by the parameter "tab". Undefined for
 * the overview.
 */
export function askedMuffeSection(routeSection: string | undefined, tab: string | null): string | undefined {
  return routeSection ?? sectionByTab.get(tab);
}
