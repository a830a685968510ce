import type { WorkObjectKind, WorkStatus } from '../../core/contracts/work.ts';
import type { RemainingWorkFilter } from '../../offline/work/filterRemainingWork.ts';
import { REMAINING_WORK_CATEGORIES } from '../../offline/work/remainingWork.ts';

/** The states that a list can be filtered by. */
export const LISTED_STATES = [
  'NOT_STARTED',
  'ACTIVE',
  'COMPLETED',
  'BLOCKED',
] as const satisfies WorkStatus[];

/** Reads the filter of a list of remaining work from the URL. */
export function readListFilter(parameters: URLSearchParams, kind: WorkObjectKind): RemainingWorkFilter {
  const read = (name: string) => parameters.get(name) ?? '';
  return {
    search: read('search'),
    categories: readCategories(read('rw'), kind),
    match: read('match'),
    attention: read('attention') === 'true',
    status: LISTED_STATES.find((status) => status === read('status')) ?? '',
    montageStatus: kind === 'Pop' ? '' : read('montageStatus'),
    sort: read('sort'),
    order: read('order'),
  };
}

/** The chosen categories that exist for this kind of object. */
export function readCategories(rw: string | undefined, kind: WorkObjectKind): string[] {
  const offered: readonly string[] = REMAINING_WORK_CATEGORIES[kind];
  return (rw ?? '').split(',').filter((category) => offered.includes(category));
}
