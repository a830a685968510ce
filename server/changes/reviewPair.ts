/*
 * Settles an open suggestion to join two tubes while its plan is still a draft. The whole decision
 * runs inside the callback given to editDraft: first the version and state of the proposal are
 * checked, then a confirmed pair is tested and added to the draft's assignments, and only then are
 * the proposal's new state and version written.
 */
import type { PairReviewInput } from '../../src/core/contracts/planning.ts';
import type { Change } from '../Change.ts';
import { checkPair } from '../plans/checkPair.ts';
import { createSplice } from '../plans/createSplice.ts';
import { editDraft } from '../plans/editDraft.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { PairProposalRecord } from '../records/corrections.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';

/** Makes a splice of the draft of two tubes that the documents suggest, or drops the suggestion. */
export function reviewPair(
  project: ProjectRecord,
  proposal: PairProposalRecord,
  change: Change,
  { version, planVersion, action, reason }: PairReviewInput,
): void {
  const plan = found(project.plans.get(proposal.planId));
  editDraft(plan, change, planVersion, () => {
    const next = nextVersion(proposal.version, version);
    if (proposal.state !== 'OPEN') throw new Refusal(409, 'STALE_WRITE');
    const isConfirmed = action === 'CONFIRM';
    if (isConfirmed) {
      // Only the first conflict is reported. Dismissing skips this test, so a pair that no longer
      // fits the network can still be dropped.
      const [conflict] = checkPair(project, proposal);
      if (conflict !== undefined) throw new Refusal(409, conflict);
      const { sourceTubeId, targetTubeId } = proposal;
      plan.assignments.push(createSplice(change, { sourceTubeId, targetTubeId }));
    }
    proposal.state = isConfirmed ? 'RESOLVED' : 'DISMISSED';
    proposal.version = next;
    const activity = isConfirmed ? 'SPLICE_ASSIGNMENTS_CREATED' : 'SPLICE_PLAN_UPDATED';
    logActivity(project, change, activity, plan.ownerKind, plan.ownerId, { reason });
  });
}
