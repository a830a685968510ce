/*
 * Stores a suggested tube position as an open proposal, without splicing anything.
 * `recordProposal` makes its checks first, then raises the plan's version, saves the proposal and
 * logs it. `openProposal` supplies the common initial values, and `checkProposedTube` refuses
 * tubes that the plan doesn't hold.
 */
import type { SpliceProposalInput } from '../../src/core/contracts/editing.ts';
import type { Change } from '../Change.ts';
import { holdsTube } from '../plans/holdsTube.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { EvsProposalRecord, ReserveProposalRecord } from '../records/corrections.ts';
import { listProposals } from '../records/listProposals.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';

/**
 * Records in a POP's draft which position the documents suggest for a tube. Conflicts are checked when the proposal
 * is shown.
 */
export function recordProposal(
  project: ProjectRecord,
  plan: PlanRecord,
  change: Change,
  { version, sourceKey, ...place }: SpliceProposalInput,
): EvsProposalRecord {
  if (plan.ownerKind !== 'Pop') throw new Refusal(400, 'VALIDATION_ERROR');
  if (plan.status !== 'DRAFT') throw new Refusal(409, 'PLAN_IMMUTABLE');
  checkProposedTube(project, plan, place.sourceTubeId);
  const known = listProposals(project, plan.id, 'EVS');
  // A source key may occur once among the plan's EVS proposals, so the same source can't be
  // recorded twice. Proposals without a key skip this check.
  if (sourceKey !== undefined && known.some((proposal) => proposal.sourceKey === sourceKey)) {
    throw new Refusal(409, 'CONFLICT');
  }
  plan.version = nextVersion(plan.version, version);
  plan.updatedAt = change.at;
  const proposal: EvsProposalRecord = {
    kind: 'EVS',
    ...openProposal(plan, change, { sourceKey: sourceKey ?? null }),
    ...place,
  };
  project.proposals.set(proposal.id, proposal);
  logActivity(project, change, 'SOURCE_PROPOSAL_RECORDED', 'SpliceProposal', proposal.id, place);
  return proposal;
}

/**
 * The fields that don't depend on the kind of proposal. Callers add `kind` and the tube
 * themselves.
 */
type NewProposal = Omit<ReserveProposalRecord, 'kind' | 'sourceTubeId'>;

/** The initial values of every proposal. */
export function openProposal(
  { id: planId }: PlanRecord,
  change: Change,
  read: Partial<Pick<NewProposal, 'sourceKey' | 'regionIds' | 'plannedEvsNumber'>> = {},
): NewProposal {
  // `read` is spread last to replace the defaults. A key that is present but undefined would
  // replace them too, which is why `recordProposal` passes null for a missing source key.
  return {
    ...{ id: change.newId(), planId, version: 0, state: 'OPEN' },
    ...{ needsSiteReview: false, settledCategory: null, resultId: null },
    ...{ sourceKey: null, regionIds: [], plannedEvsNumber: null, ...read },
  };
}

export function checkProposedTube(project: ProjectRecord, plan: PlanRecord, tubeId: string): void {
  if (!holdsTube(project, plan, tubeId)) throw new Refusal(409, 'INVALID_TUBE_MAPPING');
}
