import type { PopNode, PresumedConnection } from '../../core/contracts/projectImports.ts';

/** How the state of a review is coloured, as the name of a status. */
export function reviewTone(status: PopNode['reviewStatus'] | PresumedConnection['reviewStatus']): string {
  if (status === 'CONFIRMED') return 'COMPLETED';
  return status === 'REJECTED' ? 'REJECTED' : 'PENDING';
}
