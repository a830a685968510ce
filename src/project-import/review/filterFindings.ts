import type { ReviewItem, ReviewSummary } from '../../core/contracts/projectImports.ts';

export const FINDING_FILTERS = ['ALL', 'RED', 'YELLOW', 'RESOLVED', 'ACCEPTED'] as const;
export type FindingFilter = (typeof FINDING_FILTERS)[number];

export function isFindingShown({ level, status }: ReviewItem, filter: FindingFilter): boolean {
  switch (filter) {
    case 'ALL':
      return true;
    case 'RED':
    case 'YELLOW':
      return level === filter && status === 'OPEN';
    default:
      return status === filter;
  }
}

export function countFindings({ items, counts }: ReviewSummary, filter: FindingFilter): number {
  const countByFilter = {
    ALL: items.length,
    RED: counts.redOpen,
    YELLOW: counts.yellowOpen,
    RESOLVED: counts.resolvedCount,
    ACCEPTED: counts.yellowAccepted,
  };
  return countByFilter[filter];
}
