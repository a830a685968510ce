import type { EvsProposalRecord } from '../records/corrections.ts';
import { listProposals } from '../records/listProposals.ts';
import type { EvsRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { holdsTube } from './holdsTube.ts';
import { listTaken } from './listTaken.ts';

/** The position that a proposal names. Undefined if the plan's POP has no such position. */
export function findProposedPosition(project: ProjectRecord, proposal: EvsProposalRecord) {
  const plan = project.plans.get(proposal.planId);
  const isMeant = ({ popId, number }: EvsRecord) => popId === plan?.ownerId && number === proposal.evsNumber;
  const evs = [...project.evs.values()].find(isMeant);
  const cassette = evs?.cassettes.find(({ number }) => number === proposal.cassetteNumber);
  const position = cassette?.positions.find(({ code }) => code === proposal.positionCode);
  return evs && cassette && position ? { evs, cassette, position } : undefined;
}

/** Returns the codes of all reasons why an open proposal can't become a splice of its plan. */
export function checkProposal(project: ProjectRecord, proposal: EvsProposalRecord): string[] {
  const { id, planId, sourceTubeId } = proposal;
  const plan = project.plans.get(planId);
  const positionId = findProposedPosition(project, proposal)?.position.id;
  const rivals = listProposals(project, planId, 'EVS').filter(
    (other) => other.id !== id && other.state === 'OPEN',
  );
  const problems: readonly (readonly [code: string, isThere: boolean | undefined])[] = [
    // The tube's cable may have been removed from the draft.
    ['INVALID_TUBE_MAPPING', plan && !holdsTube(project, plan, sourceTubeId)],
    ['INVALID_EVS_POSITION', positionId === undefined],
    [
      'EVS_POSITION_OR_TUBE_OCCUPIED',
      positionId !== undefined && plan?.assignments.some((splice) => splice.positionId === positionId),
    ],
    ['TUBE_ALREADY_ALLOCATED', plan && listTaken(plan).includes(sourceTubeId)],
    [
      'EVS_POSITION_OCCUPIED',
      positionId !== undefined &&
        rivals.some((other) => findProposedPosition(project, other)?.position.id === positionId),
    ],
  ];
  return problems.flatMap(([code, isThere]) => (isThere ? [code] : []));
}
