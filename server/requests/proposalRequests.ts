/*
 * Lists the proposals for a plan and records new ones. Both routes get the plan through planOf, so
 * an unknown plan is refused in the same way. The list contains one kind of proposal at a time,
 * each with its own view.
 */
import { SpliceProposalInput } from '../../src/core/contracts/editing.ts';
import { recordProposal } from '../changes/recordProposal.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found } from '../Refusal.ts';
import { listProposals } from '../records/listProposals.ts';
import type { PlanRecord } from '../records/plans.ts';
import { pairProposalView } from '../views/pairProposalView.ts';
import { proposalView } from '../views/proposalView.ts';
import { pageOfViews } from '../views/takePage.ts';

/** What the source documents suggest for a draft. */
export const proposalRequests = [
  projectRequest('GET /splice-proposals/:planId', {}, (call) => {
    const { project, query } = call;
    const { id } = planOf(call);
    // Only the exact value PAIR selects the pairs. Any other value, or none, leads to the
    // proposals for EVS.
    if (query.get('proposalKind') === 'PAIR') {
      return pageOfViews(query, listProposals(project, id, 'PAIR'), (pair) =>
        pairProposalView(project, pair),
      );
    }
    // The latest proposals come first, so the list is reversed before a page is taken. As reverse
    // changes the array itself, listProposals must not return an array that is used elsewhere.
    const proposals = listProposals(project, id, 'EVS').reverse();
    return pageOfViews(query, proposals, (proposal) => proposalView(project, proposal));
  }),

  projectRequest('POST /splice-proposals/:planId', { adminOnly: true }, (call) => {
    const { project, read, change } = call;
    // The arguments are evaluated from left to right, so an unknown plan is refused before the
    // body is read.
    const proposal = recordProposal(project, planOf(call), change(), read(SpliceProposalInput));
    return proposalView(project, proposal);
  }),
];

function planOf({ project, param }: ProjectCall): PlanRecord {
  return found(project.plans.get(param('planId')));
}
