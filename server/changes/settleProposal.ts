import { z } from 'zod';
import { SpliceProposalInput, type SpliceProposalState } from '../../src/core/contracts/editing.ts';
import type { Change } from '../Change.ts';
import { checkProposal, findProposedPosition } from '../plans/checkProposal.ts';
import { judgeProposal } from '../plans/judgeProposal.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { EvsProposalRecord, ProposalRecord } from '../records/corrections.ts';
import type { AssignmentRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { createSplice } from './createSplice.ts';
import { dropStandIns } from './dropStandIns.ts';
import { checkProposedTube } from './recordProposal.ts';

export const ProposalCorrectionInput = SpliceProposalInput.omit({ sourceKey: true })
  .extend({ resolve: z.boolean().default(false), dismiss: z.boolean().default(false) })
  .refine(({ resolve, dismiss }) => !(resolve && dismiss));
export type ProposalCorrectionInput = z.infer<typeof ProposalCorrectionInput>;

/** Corrects a proposed EVS position. The proposal may also be turned into a splice, or dismissed. */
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
  // A dismissed proposal may be invalid: its cable may have been removed from the draft.
  if (!dismiss) {
    checkProposedTube(project, plan, place.sourceTubeId);
    Object.assign(proposal, place);
  }
  if (resolve || dismiss) {
    closeProposal(project, proposal, resolve ? 'RESOLVED' : 'DISMISSED', () =>
      resolve ? addProposedSplice(project, plan, change, proposal).id : null,
    );
  } else {
    proposal.version = next;
  }
  plan.version += 1;
  plan.updatedAt = change.at;
}

/**
 * Closes a proposal and stores its last category. `takeIn` adds the proposal to the plan and returns the new id, or
 * returns null if it is dropped.
 */
export function closeProposal(
  project: ProjectRecord,
  proposal: ProposalRecord,
  state: Exclude<SpliceProposalState, 'OPEN'>,
  takeIn: () => string | null,
): void {
  const settledCategory = judgeProposal(project, proposal);
  const resultId = takeIn();
  Object.assign(proposal, { state, resultId, settledCategory, version: proposal.version + 1 });
}

export function addProposedSplice(
  project: ProjectRecord,
  plan: PlanRecord,
  change: Change,
  proposal: EvsProposalRecord,
): AssignmentRecord {
  const [conflict] = checkProposal(project, proposal);
  if (conflict !== undefined) throw new Refusal(409, conflict);
  const { evs, cassette, position } = found(findProposedPosition(project, proposal));
  const splice = createSplice(change, {
    sourceTubeId: proposal.sourceTubeId,
    evsId: evs.id,
    cassetteId: cassette.id,
    positionId: position.id,
  });
  plan.assignments.push(splice);
  dropStandIns(plan);
  return splice;
}
