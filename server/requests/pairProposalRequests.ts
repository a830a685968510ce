/*
 * Lets an admin confirm or dismiss a suggested pair, by translating the decision into the terms of
 * the general proposal review.
 */
import { PairReviewInput } from '../../src/core/contracts/planning.ts';
import { reviewProposal } from '../changes/reviewProposal.ts';
import { projectRequest } from '../http/request.ts';
import { Refusal } from '../Refusal.ts';
import { pairProposalView } from '../views/pairProposalView.ts';

/** Decisions on the splices that documents suggest for the draft of a Muffe. */
export const pairProposalRequests = [
  projectRequest('POST /splice-proposals/:proposalId/review-pair', { adminOnly: true }, (call) => {
    const { project, param, read, change } = call;
    const proposal = project.proposals.get(param('proposalId'));
    // An unknown id and a proposal of another kind get the same answer.
    if (proposal?.kind !== 'PAIR') throw new Refusal(404, 'NOT_FOUND');
    const { action, ...review } = read(PairReviewInput);
    const decision = action === 'CONFIRM' ? 'ACCEPT' : 'REJECT';
    // The version fields and the reason pass through unchanged; the translated action is added
    // last.
    reviewProposal(project, proposal, change(), { ...review, action: decision });
    return pairProposalView(project, proposal);
  }),
];
