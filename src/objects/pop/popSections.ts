import type { Sections } from '../../editing/openSection.ts';

export const popSections = {
  evs: 'everybody',
  'splice-plan': 'everybody',
  cables: 'everybody',
  installation: 'everybody',
  photos: 'everybody',
  comments: 'everybody',
  details: 'administrators',
  trace: 'everybody',
  history: 'everybody',
} as const satisfies Sections<string>;

export type PopSection = keyof typeof popSections;

const sectionByTab: ReadonlyMap<string | null, PopSection> = new Map([
  ['evs', 'evs'],
  ['plan', 'splice-plan'],
  ['cables', 'cables'],
  ['comments', 'comments'],
  ['history', 'history'],
]);

/**
 * The section that the address requests: any section by its path, some also by the parameter "tab". Undefined for
 * the overview.
 */
export function askedPopSection(routeSection: string | undefined, tab: string | null): string | undefined {
  return routeSection ?? sectionByTab.get(tab);
}
