import type { ProposalCategory } from '../../src/core/contracts/documentPlanning.ts';
import { found } from '../Refusal.ts';
import type { ProposalRecord, ReserveProposalRecord } from '../records/corrections.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { checkPair } from './checkPair.ts';
import { checkProposal } from './checkProposal.ts';
import { holdsTube } from './holdsTube.ts';
import { listTaken } from './listTaken.ts';

/** Whether a proposal can be accepted as it is, needs a review, or conflicts with its plan. */
export function judgeProposal(project: ProjectRecord, proposal: ProposalRecord): ProposalCategory {
  if (proposal.settledCategory !== null) return proposal.settledCategory;
  if (listConflicts(project, proposal).length > 0) return 'CONFLICT';
  return proposal.needsSiteReview || proposal.kind === 'EVS' ? 'REVIEW' : 'PROPOSED';
}

/** Returns the codes of the reasons why an open proposal can't become part of its plan. */
function listConflicts(project: ProjectRecord, proposal: ProposalRecord): string[] {
  switch (proposal.kind) {
    case 'PAIR':
      return checkPair(project, proposal);
    case 'EVS':
      // A missing position is no conflict: the user chooses it when accepting the proposal.
      return checkProposal(project, proposal).filter(
        (code) => code !== 'INVALID_EVS_POSITION' || proposal.positionCode !== null,
      );
    case 'RESERVE':
      return checkReserve(project, found(project.plans.get(proposal.planId)), proposal);
  }
}

export function checkReserve(
  project: ProjectRecord,
  plan: PlanRecord,
  { sourceTubeId }: Pick<ReserveProposalRecord, 'sourceTubeId'>,
): string[] {
  if (!holdsTube(project, plan, sourceTubeId)) return ['INVALID_TUBE_MAPPING'];
  return listTaken(plan).includes(sourceTubeId) ? ['TUBE_ALREADY_ALLOCATED'] : [];
}

/** Whether the fibres may continue into another cable without a splice. In that case the tube may be in use. */
export function mayLeadOn(
  { tubes, continuities }: ProjectRecord,
  { sourceTubeId }: Pick<ReserveProposalRecord, 'sourceTubeId'>,
): boolean {
  const cableId = tubes.get(sourceTubeId)?.cableId;
  return continuities.some(({ sourceCableId, targetCableId }) =>
    [sourceCableId, targetCableId].some((id) => id === cableId),
  );
}
