import type { ListedProposal } from '../../core/contracts/documentPlanning.ts';
import { makeCable } from '../../editing/editingFixtures.ts';

/** For tests: a record id that ends with this number. */
export const idOf = (number: number) => `bbbbbbbb-0000-4000-8000-${String(number).padStart(12, '0')}`;

export function tubeOf(cableDesignation: string, number: number) {
  return { number, rezizCount: 12, connection: { cableDesignation, lineIdentifier: '' } };
}

/** In the server's list of cables. Its mark is "Kabel 7f39". */
export const markedCable = {
  ...makeCable({ id: '7f390000-0000-4000-8000-000000000000', cableDesignation: 'VK 7' }),
  ...{ endA: { label: 'M1' }, endB: { label: '12A07' }, updatedAt: '2026-03-02T08:00:00Z' },
};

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
