import type { PopCableSummary } from '../../src/core/contracts/pops.ts';
import type { MuffeSplicePlan, PopSplicePlan } from '../../src/core/contracts/splicePlans.ts';
import { findFreeTubes } from '../plans/findFreeTubes.ts';
import { isTopologyFresh } from '../plans/isTopologyFresh.ts';
import { networkFor } from '../plans/networkFor.ts';
import { found } from '../Refusal.ts';
import { cablesAt } from '../records/cablesAt.ts';
import { findCable } from '../records/findCable.ts';
import { splicesOf } from '../records/findPlan.ts';
import type { CableRecord } from '../records/network.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { cableView } from './cableView.ts';

/** A revision of a plan, in any state. */
export function planView(
  store: Store,
  project: ProjectRecord,
  plan: PlanRecord,
): MuffeSplicePlan | PopSplicePlan {
  const { id, revision, status, distributionConfirmed, note, version, replacesPlanId, ownerId } = plan;
  const network = networkFor(project, plan);
  const required = plan.assignments.length;
  const completed = plan.assignments.filter(({ progress }) => progress.completed).length;
  const view = {
    id,
    projectId: project.id,
    revision,
    status,
    distributionConfirmed,
    note,
    version,
    replacesPlanId,
    approvedAt: plan.approvedAt,
    active: status === 'APPROVED',
    required,
    completed,
    technicalChangeId: plan.technicalChangeId,
    topologyFresh: isTopologyFresh(network, plan),
    planComplete: isPlanComplete(network, plan),
    executionComplete: completed === required,
  };
  const cableUse = (cableId: string) =>
    cableUseView(store, network, plan, found(findCable(network, cableId)));
  if (plan.ownerKind === 'Pop') {
    return { ...view, popId: ownerId, cables: plan.cables.map(({ cableId }) => cableUse(cableId)) };
  }
  const cables = plan.cables.map(({ cableId, role }) => ({ ...cableUse(cableId), role: found(role) }));
  return { ...view, muffeId: ownerId, cables };
}

/** Whether every tube is spliced or reserved: in a POP of all cables, in a Muffe only of the cables in the plan. */
function isPlanComplete(project: ProjectRecord, plan: PlanRecord): boolean {
  const physical = cablesAt(project, plan.ownerId).filter(({ rezizCount }) => rezizCount !== null);
  const isPlanned = ({ id }: CableRecord) => plan.cables.some(({ cableId }) => cableId === id);
  const hasCables =
    plan.ownerKind === 'Pop' ? physical.every(isPlanned) : physical.length === 0 || physical.some(isPlanned);
  return hasCables && findFreeTubes(project, plan).length === 0;
}

/** A cable with the number of tubes that a plan uses. */
export function cableUseView(
  store: Store,
  project: ProjectRecord,
  plan: PlanRecord | undefined,
  cable: CableRecord,
): PopCableSummary {
  const splices = plan === undefined ? [] : splicesOf(plan, cable);
  const reserved = plan?.reserves.filter(({ tubeId }) => cable.tubeIds.includes(tubeId)).length ?? 0;
  return {
    connectionId: cable.id,
    cable: cableView(store, project, cable),
    assigned: splices.length,
    completed: splices.filter(({ progress }) => progress.completed).length,
    reserved,
    unallocated: cable.tubeIds.length - splices.length - reserved,
  };
}
