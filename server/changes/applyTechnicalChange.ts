/*
 * Ends a staged change of a cable's route, by applying or cancelling it. Applying checks the other
 * plans, reroutes the cable, validates the drafts against the new network and approves them only
 * if all are valid. Cancelling removes the drafts with their proposals and the replacement cable,
 * if there is one. Both start from a change that is still a draft and leave it in a final state
 * with a higher version.
 */
import type { ChangeCancelInput, ChangePreview } from '../../src/core/contracts/technicalChanges.ts';
import type { Change } from '../Change.ts';
import { validatePlan } from '../plans/validatePlan.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { TechnicalChangeRecord } from '../records/corrections.ts';
import { draftsOf, plansWithCable } from '../records/findPlan.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { approvePlan } from './approvePlan.ts';
import { logActivity } from './logActivity.ts';
import type { Outcome } from './previewOnCopy.ts';
import { rerouteCable } from './rerouteCable.ts';
import { compareRuns } from './stageTopology.ts';

/** Reroutes the cable and approves all prepared plans with it. Blocked while one of the plans is incomplete. */
export function applyTechnicalChange(
  project: ProjectRecord,
  change: Change,
  changeId: string,
  version: number,
  carryReason?: string,
): Outcome<Omit<ChangePreview, 'token'>, TechnicalChangeRecord> {
  const staged = openChange(project, changeId, version);
  const drafts = draftsOf(project, staged);
  checkOtherPlans(project, staged, drafts);
  const cable = found(project.cables.get(staged.cableId));
  const { replacementId, input } = staged;
  // Compared before the cable is rerouted, while the project still has the old run to compare
  // with.
  const changes = {
    reason: input.reason,
    ...(replacementId !== null && { replacedCableId: cable.id }),
    ...compareRuns(project, cable, input),
  };
  // Must come before validation, because the drafts are planned for the new route. When a blocker
  // is returned below, the project passed in has already been rerouted.
  const laid = rerouteCable(project, change, staged);
  const plans = drafts.map((draft) => {
    const { errors, comparison } = validatePlan(project, draft);
    return { planId: draft.id, errors, comparison };
  });
  const valid = plans.every(({ errors }) => errors.length === 0);
  const preview = { valid, plans };
  if (!valid) return { preview, blocker: 'PLAN_INVALID' };
  // Starts only after every draft has passed, so an invalid one can't leave the others approved.
  for (const draft of drafts) approvePlan(project, change, draft, carryReason);
  staged.state = 'APPLIED';
  staged.version += 1;
  logActivity(project, change, 'TOPOLOGY_CHANGE_APPLIED', 'CableConnection', laid.id, changes);
  return { preview, result: staged };
}

/** Deletes the drafts. The network and the plans in force were never changed. */
export function cancelTechnicalChange(
  project: ProjectRecord,
  change: Change,
  changeId: string,
  { version, reason }: ChangeCancelInput,
): TechnicalChangeRecord {
  const staged = openChange(project, changeId, version);
  for (const planId of staged.planIds) {
    project.plans.delete(planId);
    for (const proposal of project.proposals.values()) {
      if (proposal.planId === planId) project.proposals.delete(proposal.id);
    }
  }
  if (staged.replacementId !== null) dropReplacement(project, staged.replacementId);
  staged.state = 'CANCELLED';
  staged.version += 1;
  logActivity(project, change, 'TOPOLOGY_CHANGE_CANCELLED', 'CableConnection', staged.cableId, { reason });
  return staged;
}

/**
 * An applied or cancelled change is refused even if the version matches, so neither can happen
 * twice.
 */
function openChange(project: ProjectRecord, changeId: string, version: number): TechnicalChangeRecord {
  const staged = found(project.technicalChanges.get(changeId));
  nextVersion(staged.version, version);
  if (staged.state !== 'DRAFT') throw new Refusal(409, 'STALE_WRITE');
  return staged;
}

/** Refuses the change if an approved plan would lose the cable without a draft that replaces the plan. */
function checkOtherPlans(
  project: ProjectRecord,
  { cableId, replacementId, input: { a, b } }: TechnicalChangeRecord,
  drafts: readonly PlanRecord[],
): void {
  // Without a replacement the cable keeps its id, so a plan at either new end can go on using it.
  // If a cable from M1 to K1 now runs from M2 to K1, the approved plan at K1 may stay, but the one
  // at M1 needs a draft. With a replacement, no owner is exempt.
  const staysAt = (ownerId: string) => replacementId === null && (ownerId === a.id || ownerId === b.id);
  const others = plansWithCable(project, cableId).filter(
    ({ status, ownerId }) =>
      status === 'APPROVED' && !staysAt(ownerId) && !drafts.some((draft) => draft.ownerId === ownerId),
  );
  if (others.length > 0) throw new Refusal(409, 'CABLE_IN_APPROVED_PLAN');
}

function dropReplacement(project: ProjectRecord, cableId: string): void {
  // The cable holds the list of its tubes, so they are deleted before it.
  for (const tubeId of found(project.cablesOutside.get(cableId)).tubeIds) project.tubes.delete(tubeId);
  project.cablesOutside.delete(cableId);
}
