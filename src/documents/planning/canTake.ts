import type { EvsOccupancy } from '../../core/contracts/documentPlanning.ts';

type Position = Pick<EvsOccupancy['positions'][number], 'state' | 'proposalIds' | 'assignments'>;

/**
 * Whether a proposal can use a position: either it is free, or it is reserved for this proposal alone and the
 * occupancy of its EVS is confirmed.
 */
export function canTake(
  { state, proposalIds, assignments }: Position,
  { occupancyConfirmedAt }: Pick<EvsOccupancy, 'occupancyConfirmedAt'>,
  proposalId: string,
): boolean {
  if (state === 'FREE') return true;
  const isKeptForIt = proposalIds.length === 1 && proposalIds[0] === proposalId && assignments.length === 0;
  return state === 'RESERVED' && isKeptForIt && occupancyConfirmedAt !== null;
}
