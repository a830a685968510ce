import type { PopNode, PresumedConnection } from '../../core/contracts/projectImports.ts';

/** Returns the name of the status whose colour the state of a review gets. */
export function reviewTone(status: PopNode['reviewStatus'] | PresumedConnection['reviewStatus']): string {
  if (status === 'CONFIRMED') return 'COMPLETED';
  return status === 'REJECTED' ? 'REJECTED' : 'PENDING';
}
