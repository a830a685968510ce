import { z } from 'zod';
import { SpliceProposalInput } from '../../src/core/contracts/editing.ts';
import type { Change } from '../Change.ts';
import { checkProposal, findProposedPosition } from '../plans/checkProposal.ts';
import { createSplice } from '../plans/createSplice.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { EvsProposalRecord } from '../records/corrections.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { checkProposedTube } from './recordProposal.ts';

export const ProposalCorrectionInput = SpliceProposalInput.omit({ sourceKey: true })
  .extend({ resolve: z.boolean().default(false), dismiss: z.boolean().default(false) })
  .refine(({ resolve, dismiss }) => !(resolve && dismiss));
export type ProposalCorrectionInput = z.infer<typeof ProposalCorrectionInput>;

/** Corrects what the documents suggest, and makes a splice of it or drops it. */
export function settleProposal(
  project: ProjectRecord,
  proposal: EvsProposalRecord,
  change: Change,
  { version, resolve, dismiss, ...place }: ProposalCorrectionInput,
): void {
  const next = nextVersion(proposal.version, version);
  const plan = found(project.plans.get(proposal.planId));
  if (plan.status !== 'DRAFT') throw new Refusal(409, 'PLAN_IMMUTABLE');
  if (proposal.state !== 'OPEN') throw new Refusal(409, 'STALE_WRITE');
  // What is dropped need not fit any more: its cable may have left the draft.
  if (!dismiss) {
    checkProposedTube(project, plan, place.sourceTubeId);
    Object.assign(proposal, place);
  }
  if (resolve) addProposedSplice(project, plan, change, proposal);
  if (resolve || dismiss) proposal.state = resolve ? 'RESOLVED' : 'DISMISSED';
  proposal.version = next;
  plan.version += 1;
  plan.updatedAt = change.at;
}

function addProposedSplice(
  project: ProjectRecord,
  plan: PlanRecord,
  change: Change,
  proposal: EvsProposalRecord,
): void {
  const [conflict] = checkProposal(project, proposal);
  if (conflict !== undefined) throw new Refusal(409, conflict);
  const { evs, cassette, position } = found(findProposedPosition(project, proposal));
  plan.assignments.push(
    createSplice(change, {
      sourceTubeId: proposal.sourceTubeId,
      evsId: evs.id,
      cassetteId: cassette.id,
      positionId: position.id,
    }),
  );
}
