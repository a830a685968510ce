import type { EvsOccupancy } from '../../core/contracts/documentPlanning.ts';

type Position = Pick<EvsOccupancy['positions'][number], 'state' | 'proposalIds' | 'assignments'>;

/** Whether a proposal may have a position: a free one, or the one that is kept for it alone. */
export function canTake(
  { state, proposalIds, assignments }: Position,
  { occupancyConfirmedAt }: Pick<EvsOccupancy, 'occupancyConfirmedAt'>,
  proposalId: string,
): boolean {
  if (state === 'FREE') return true;
  const isKeptForIt = proposalIds.length === 1 && proposalIds[0] === proposalId && assignments.length === 0;
  return state === 'RESERVED' && isKeptForIt && occupancyConfirmedAt !== null;
}
