/*
 * Carries out a reviewer's decision on a suggested splice, EVS position or reserve. Inside
 * editDraft, reviewProposal hands closeProposal a callback; on acceptance that callback runs
 * accept, which checks the values, changes the draft and returns the new id for the proposal to
 * keep. Requesting a site review is a separate path that leaves both the draft and the open state
 * alone.
 */
import type { ProposalReviewInput, SiteReviewInput } from '../../src/core/contracts/documentPlanning.ts';
import type { Change } from '../Change.ts';
import { checkPair } from '../plans/checkPair.ts';
import { checkReserve, mayLeadOn } from '../plans/judgeProposal.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { ProposalRecord } from '../records/corrections.ts';
import { findPosition } from '../records/findPlan.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { createSplice } from './createSplice.ts';
import { editDraft } from './editDraft.ts';
import { logActivity } from './logActivity.ts';
import { checkProposedTube } from './recordProposal.ts';
import { addProposedSplice, closeProposal } from './settleProposal.ts';

/** The reviewer's choices, which replace the documents' values. */
type Choice = Pick<
  ProposalReviewInput,
  'sourceTubeId' | 'targetTubeId' | 'evsId' | 'cassetteId' | 'positionId'
>;

/**
 * None of these results is OPEN, so a proposal that was reviewed once is refused the next time.
 */
const states = { ACCEPT: 'RESOLVED', REJECT: 'DISMISSED', SUPERSEDE: 'SUPERSEDED' } as const;

/** Adds what the documents suggest to the draft, or drops the suggestion. */
export function reviewProposal(
  project: ProjectRecord,
  proposal: ProposalRecord,
  change: Change,
  { version, planVersion, action, reason, ...choice }: ProposalReviewInput,
): void {
  const plan = found(project.plans.get(proposal.planId));
  editDraft(plan, change, planVersion, () => {
    // The result is not used, because closeProposal raises the proposal's version itself.
    nextVersion(proposal.version, version);
    if (proposal.state !== 'OPEN') throw new Refusal(409, 'STALE_WRITE');
    // closeProposal judges the category before it runs this callback. The stored category
    // therefore describes the proposal as it was before accept writes the reviewer's choices into
    // it.
    closeProposal(project, proposal, states[action], () =>
      action === 'ACCEPT' ? accept(project, plan, change, proposal, choice) : null,
    );
    const activity = action === 'ACCEPT' ? 'SPLICE_ASSIGNMENTS_CREATED' : 'SPLICE_PLAN_UPDATED';
    logActivity(project, change, activity, plan.ownerKind, plan.ownerId, { reason });
  });
}

/**
 * Adds the proposed splice or reserve to the plan, and updates the proposal with the reviewer's choices. Returns
 * the id of the splice or reserve.
 */
function accept(
  project: ProjectRecord,
  plan: PlanRecord,
  change: Change,
  proposal: ProposalRecord,
  { sourceTubeId = proposal.sourceTubeId, targetTubeId, ...position }: Choice,
): string {
  switch (proposal.kind) {
    case 'PAIR': {
      // The check runs on a merged copy, so a refused choice leaves the proposal's own tubes
      // unchanged. If the proposal pairs T1 with T2 and the reviewer sends only target T3, T1 with
      // T3 is checked, spliced and then stored.
      const pair = { ...proposal, sourceTubeId, targetTubeId: targetTubeId ?? proposal.targetTubeId };
      refuse(checkPair(project, pair));
      const splice = createSplice(change, { sourceTubeId, targetTubeId: pair.targetTubeId });
      plan.assignments.push(splice);
      Object.assign(proposal, { sourceTubeId, targetTubeId: pair.targetTubeId });
      return splice.id;
    }
    case 'EVS': {
      checkProposedTube(project, plan, sourceTubeId);
      // The chosen position is spread last and so replaces the documents' three position values.
      // An empty result from readPosition keeps them.
      const place = { ...proposal, sourceTubeId, ...readPosition(project, position) };
      // This call also appends the splice to the plan, so it must not be pushed again here.
      const { id } = addProposedSplice(project, plan, change, place);
      const { evsNumber, cassetteNumber, positionCode } = place;
      Object.assign(proposal, { sourceTubeId, evsNumber, cassetteNumber, positionCode });
      return id;
    }
    case 'RESERVE': {
      // A reserve uses only the source tube; a target tube or position among the choices has no
      // effect.
      refuse(checkReserve(project, plan, { sourceTubeId }));
      if (mayLeadOn(project, { sourceTubeId })) throw new Refusal(409, 'PLANNING_CONTINUITY_REVIEW_REQUIRED');
      const reserve = {
        id: change.newId(),
        tubeId: sourceTubeId,
        note: null,
        evsNumber: proposal.plannedEvsNumber,
      };
      plan.reserves.push(reserve);
      proposal.sourceTubeId = sourceTubeId;
      return reserve.id;
    }
  }
}

function readPosition(project: ProjectRecord, choice: Choice) {
  // The position id alone decides whether a choice was made: an EVS or cassette sent without it is
  // ignored.
  if (choice.positionId === undefined) return {};
  const { evs, cassette, position } = findPosition(project, choice);
  if (!evs || !cassette || !position) throw new Refusal(409, 'INVALID_EVS_POSITION');
  if (evs.occupancyConfirmedAt === null) throw new Refusal(409, 'EVS_OCCUPANCY_UNKNOWN');
  return { evsNumber: evs.number, cassetteNumber: cassette.number, positionCode: position.code };
}

/**
 * Takes a list of conflict codes and throws the first one; an empty list passes.
 */
function refuse([conflict]: readonly string[]): void {
  if (conflict !== undefined) throw new Refusal(409, conflict);
}

/** Marks an open proposal as needing a check on site. It can be accepted or rejected all the same. */
export function requestSiteReview(
  project: ProjectRecord,
  proposal: ProposalRecord,
  change: Change,
  { version, reason }: SiteReviewInput,
): void {
  proposal.version = nextVersion(proposal.version, version);
  if (proposal.state !== 'OPEN') throw new Refusal(409, 'STALE_WRITE');
  // The plan's version stays as it is, and the activity is logged under the proposal instead of
  // the plan's owner.
  proposal.needsSiteReview = true;
  logActivity(project, change, 'SPLICE_PLAN_UPDATED', 'SpliceProposal', proposal.id, { reason });
}
