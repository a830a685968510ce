/*
 * Prepares splice plans: creates a draft for a Muffe or POP, then edits its note, cables and
 * reserves. Edits run inside a callback of editDraft, which is given the caller's version, so new
 * edits should take the same way instead of writing to the plan directly. Changes are logged at
 * the owner, not at the plan. Cables must be in the draft before their role can be changed, and
 * removing one also removes what depends on it.
 */
import type { PlanCableInput } from '../../src/core/contracts/planning.ts';
import type { ReserveInput, SplicePlanUpdateInput } from '../../src/core/contracts/splicePlans.ts';
import type { Change } from '../Change.ts';
import { holdsTube } from '../plans/holdsTube.ts';
import { listTaken } from '../plans/listTaken.ts';
import { networkFor } from '../plans/networkFor.ts';
import { found, Refusal } from '../Refusal.ts';
import { cablesAt } from '../records/cablesAt.ts';
import { findCable } from '../records/findCable.ts';
import { findActivePlan, splicesOf } from '../records/findPlan.ts';
import { nameCable } from '../records/nameCable.ts';
import type { CableRecord } from '../records/network.ts';
import type { PlanRecord, ReserveRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { editDraft } from './editDraft.ts';
import { logActivity } from './logActivity.ts';
import { dropFromPlan } from './removeCable.ts';
import { writeFields } from './writeFields.ts';

/**
 * Creates a draft for a Muffe or a POP without a plan in force. The successor of a plan in force must be a revision
 * of it.
 */
export function createDraft(
  project: ProjectRecord,
  change: Change,
  owner: Pick<PlanRecord, 'ownerKind' | 'ownerId'>,
  note: string | null,
): PlanRecord {
  const revisions = [...project.plans.values()].filter(({ ownerId }) => ownerId === owner.ownerId);
  // An owner has at most one draft at a time, and a plan in force must be continued by a revision
  // instead.
  if (revisions.some(({ status }) => status === 'DRAFT')) throw new Refusal(409, 'PLAN_DRAFT_EXISTS');
  if (revisions.some(({ status }) => status === 'APPROVED')) throw new Refusal(409, 'CREATE_PLAN_REVISION');
  const plan: PlanRecord = {
    ...owner,
    id: change.newId(),
    revision: Math.max(0, ...revisions.map(({ revision }) => revision)) + 1,
    createdAt: change.at,
    updatedAt: change.at,
    approvedAt: null,
    replacesPlanId: null,
    status: 'DRAFT',
    version: 0,
    distributionConfirmed: false,
    note,
    knownCableIds: cablesAt(project, owner.ownerId).map(({ id }) => id),
    technicalChangeId: null,
    pendingCorrection: null,
    cables: [],
    assignments: [],
    reserves: [],
  };
  project.plans.set(plan.id, plan);
  const action = owner.ownerKind === 'Pop' ? 'POP_PLAN_CREATED' : 'SPLICE_PLAN_CREATED';
  logActivity(project, change, action, owner.ownerKind, owner.ownerId, { revision: plan.revision });
  return plan;
}

/**
 * Changes the note of a draft, or confirms its distribution. A confirmed draft is to replace the plan that is in
 * force at that moment.
 */
export function describeDraft(
  project: ProjectRecord,
  plan: PlanRecord,
  change: Change,
  { version, ...fields }: SplicePlanUpdateInput,
): void {
  editDraft(plan, change, version, () => {
    const changes = writeFields(plan, change, fields);
    // The plan to be replaced is fixed at confirmation, not at creation. It is null if no plan is
    // in force then.
    if (fields.distributionConfirmed) {
      plan.replacesPlanId = findActivePlan(project, plan.ownerId)?.id ?? null;
    }
    const action = plan.ownerKind === 'Pop' ? 'POP_PLAN_UPDATED' : 'SPLICE_PLAN_UPDATED';
    logActivity(project, change, action, plan.ownerKind, plan.ownerId, changes);
  });
}

/** Adds a cable to a draft. The role of an included cable can only change while the cable has no splices. */
export function includeCable(
  project: ProjectRecord,
  plan: PlanRecord,
  change: Change,
  cableId: string,
  { version, ...input }: PlanCableInput,
): void {
  const role = input.role ?? null;
  // A cable needs a role in the plan of a Muffe and must not have one in that of a POP. Both
  // mismatches are refused before the draft is touched.
  if ((plan.ownerKind === 'Muffe') !== (role !== null)) throw new Refusal(400, 'VALIDATION_ERROR');
  editDraft(plan, change, version, () => {
    // The cable is looked up in the network as this plan sees it, which can differ from the
    // project.
    const network = networkFor(project, plan);
    const cable = found(findCable(network, cableId));
    const known = plan.cables.find((planned) => planned.cableId === cableId);
    // Compares by identity, so both the cable and the list must come from the same network. A
    // cable already in the plan stays editable even if it no longer ends here.
    const isHere = known !== undefined || cablesAt(network, plan.ownerId).includes(cable);
    // Without a known construction, there are no tubes to splice.
    if (!isHere || cable.rezizCount === null) throw new Refusal(409, 'CABLE_UNAVAILABLE');
    if (known && known.role !== role && splicesOf(plan, cable).length > 0) {
      throw new Refusal(409, 'INVALID_TUBE_MAPPING');
    }
    const included = { cableId, role };
    // A cable that is already included keeps its place in the order.
    plan.cables = known
      ? plan.cables.map((planned) => (planned === known ? included : planned))
      : [...plan.cables, included];
    tellCable(project, plan, change, 'PLAN_CABLE_ADDED', cable);
  });
}

/** Removes a cable from a draft, with its splices and reserves. */
export function excludeCable(
  project: ProjectRecord,
  plan: PlanRecord,
  change: Change,
  cableId: string,
  version: number,
): void {
  editDraft(plan, change, version, () => {
    const planned = found(plan.cables.find((candidate) => candidate.cableId === cableId));
    const cable = found(findCable(project, planned.cableId));
    dropFromPlan(plan, cable);
    tellCable(project, plan, change, 'PLAN_CABLE_REMOVED', cable);
  });
}

/**
 * Reserves several tubes at once. Reserves are added only after every tube has passed, so one
 * refusal means that none is reserved.
 */
export function reserveTubes(
  project: ProjectRecord,
  plan: PlanRecord,
  change: Change,
  { version, tubeIds, note }: ReserveInput,
): void {
  editDraft(plan, change, version, () => {
    const taken = new Set(listTaken(plan));
    const reserves = tubeIds.map((tubeId): ReserveRecord => {
      if (!holdsTube(project, plan, tubeId)) throw new Refusal(409, 'INVALID_TUBE_MAPPING');
      if (taken.has(tubeId)) throw new Refusal(409, 'TUBE_ALREADY_ALLOCATED');
      // Also catches a tube named twice in one request: for [a, a], the second a is refused.
      taken.add(tubeId);
      return { id: change.newId(), tubeId, note, evsNumber: null };
    });
    plan.reserves.push(...reserves);
    logActivity(project, change, 'SPLICE_RESERVES_UPDATED', plan.ownerKind, plan.ownerId, { tubeIds });
  });
}

export function releaseReserve(
  project: ProjectRecord,
  plan: PlanRecord,
  change: Change,
  reserveId: string,
  version: number,
): void {
  editDraft(plan, change, version, () => {
    // Read before the reserve is removed, since the log needs its tube.
    const { tubeId } = found(plan.reserves.find(({ id }) => id === reserveId));
    plan.reserves = plan.reserves.filter(({ id }) => id !== reserveId);
    logActivity(project, change, 'SPLICE_RESERVE_REMOVED', plan.ownerKind, plan.ownerId, { tubeId });
  });
}

/**
 * Logs the cable by its name at this moment, so later renaming doesn't change the entry.
 */
function tellCable(
  project: ProjectRecord,
  { ownerKind, ownerId }: PlanRecord,
  change: Change,
  action: 'PLAN_CABLE_ADDED' | 'PLAN_CABLE_REMOVED',
  cable: CableRecord,
): void {
  const changes = { cableDesignation: nameCable(cable) };
  logActivity(project, change, action, ownerKind, ownerId, changes);
}
