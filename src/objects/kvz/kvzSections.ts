import type { Sections } from '../../editing/openSection.ts';

export const kvzSections = {
  checklist: 'everybody',
  cassettes: 'everybody',
  cables: 'everybody',
  trace: 'everybody',
  photos: 'everybody',
  comments: 'everybody',
  details: 'administrators',
  splice: 'everybody',
  history: 'everybody',
} as const satisfies Sections<string>;

export type KvzSection = keyof typeof kvzSections;

const namedByQuery: readonly string[] = ['cables', 'splice', 'comments', 'history'];

/**
 * The section that the address requests: any section by its path, some also by the parameter "view". Undefined for
 * the overview.
 */
export function askedKvzSection(routeSection: string | undefined, view: string | null): string | undefined {
  return routeSection ?? namedByQuery.find((name) => name === view);
}
