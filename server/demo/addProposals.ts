import type { PositionCode } from '../../src/core/contracts/enumerations.ts';
import { recordProposal } from '../changes/recordProposal.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import type { Demo } from './Demo.ts';

/** Adds two proposals for the same position to the draft of PoP Aue. The first has already become a splice. */
export function addProposals({ site, by, office }: Demo): void {
  const pop = findDemoRecord(site.pops, 'designation', 'PoP Aue');
  const trunk = findDemoRecord(site.cables, 'cableDesignation', 'HK 1 Bahnhofstraße');
  const plan = found(
    [...site.plans.values()].find(({ ownerId, status }) => ownerId === pop.id && status === 'DRAFT'),
  );
  const propose = (tube: number, positionCode: PositionCode) =>
    recordProposal(site, plan, by(office, 2), {
      version: plan.version,
      sourceTubeId: found(trunk.tubeIds[tube - 1]),
      evsNumber: 2,
      cassetteNumber: 1,
      positionCode,
    });
  propose(7, 'A').state = 'RESOLVED';
  propose(8, 'A');
}
