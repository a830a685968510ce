import { SpliceProposalInput } from '../../src/core/contracts/editing.ts';
import { recordProposal } from '../changes/recordProposal.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { pageOfViews } from '../http/takePage.ts';
import { found } from '../Refusal.ts';
import type { PlanRecord } from '../records/plans.ts';
import { proposalView } from '../views/proposalView.ts';

/** What the source documents suggest for a draft. */
export const proposalRequests = [
  projectRequest('GET /splice-proposals/:planId', {}, (call) => {
    const { project, query } = call;
    const plan = planOf(call);
    const proposals = [...project.proposals.values()].filter(({ planId }) => planId === plan.id);
    return pageOfViews(query, proposals.reverse(), (proposal) => proposalView(project, proposal));
  }),

  projectRequest('POST /splice-proposals/:planId', { adminOnly: true }, (call) => {
    const { project, read, change } = call;
    const proposal = recordProposal(project, planOf(call), change(), read(SpliceProposalInput));
    return proposalView(project, proposal);
  }),
];

function planOf({ project, param }: ProjectCall): PlanRecord {
  return found(project.plans.get(param('planId')));
}
