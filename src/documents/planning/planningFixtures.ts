import type { ListedProposal } from '../../core/contracts/documentPlanning.ts';

/** For tests: a record id that ends with this number. */
export const idOf = (number: number) => `bbbbbbbb-0000-4000-8000-${String(number).padStart(12, '0')}`;

export function tubeOf(cableDesignation: string, number: number) {
  return { number, rezizCount: 12, connection: { cableDesignation, lineIdentifier: '' } };
}

export const schacht = { number: 'S1', address: 'Uferweg 3' };

export function makeProposal(number: number, fields: Partial<ListedProposal> = {}): ListedProposal {
  return {
    id: idOf(number),
    version: 1,
    proposalKind: 'PAIR',
    reviewCategory: 'PROPOSED',
    state: 'OPEN',
    planId: idOf(100),
    plan: { status: 'DRAFT', muffe: { id: idOf(101), designation: `M${number}`, schacht } },
    sourceTubeId: idOf(number + 200),
    sourceTube: tubeOf('C1', number),
    targetTubeId: idOf(number + 300),
    targetTube: tubeOf('C5', number),
    ...fields,
  };
}
