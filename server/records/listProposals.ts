import type { ProposalRecord } from './corrections.ts';
import type { ProjectRecord } from './project.ts';

/** The proposals of one kind that the documents contain for a plan, in the order in which they were recorded. */
export function listProposals<Kind extends ProposalRecord['kind']>(
  { proposals }: ProjectRecord,
  planId: string,
  kind: Kind,
): Extract<ProposalRecord, { kind: Kind }>[] {
  const isMeant = (proposal: ProposalRecord): proposal is Extract<ProposalRecord, { kind: Kind }> =>
    proposal.planId === planId && proposal.kind === kind;
  return [...proposals.values()].filter(isMeant);
}
