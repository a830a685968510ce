import type { PopSpliceStatus } from '../../src/core/contracts/enumerations.ts';
import type { Evs, PopDetail } from '../../src/core/contracts/pops.ts';
import { isTopologyFresh } from '../plans/isTopologyFresh.ts';
import { cablesAt } from '../records/cablesAt.ts';
import { findActivePlan } from '../records/findPlan.ts';
import type { EvsRecord, PopRecord } from '../records/network.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { cableUseView } from './planView.ts';

export function popView(store: Store, project: ProjectRecord, pop: PopRecord): PopDetail {
  const { id, designation, physicalType, address, note, version } = pop;
  const plan = findActivePlan(project, id);
  const cables = cablesAt(project, id);
  // A cable whose construction is unknown has no fibres to plan.
  const configured = cables.filter((cable) => cable.rezizCount !== null);
  const missing = configured.filter((cable) => !plan?.cables.some(({ cableId }) => cableId === cable.id));
  const status = spliceStatus(plan);
  return {
    id,
    projectId: project.id,
    designation,
    physicalType,
    address,
    note,
    version,
    activeSplicePlanId: plan?.id ?? null,
    topologyFresh: plan !== undefined && isTopologyFresh(project, plan),
    planComplete: plan !== undefined && missing.length === 0,
    executionComplete: status === 'COMPLETED',
    required: plan?.assignments.length ?? 0,
    completed: plan?.assignments.filter(({ progress }) => progress.completed).length ?? 0,
    cableCount: cables.length,
    missingCables: missing.length,
    spliceComplete: status === 'COMPLETED',
    spliceStatus: status,
    cables: cables.map((cable) => cableUseView(store, project, plan, cable)),
  };
}

export function evsView(project: ProjectRecord, { id, popId, number, note, version }: EvsRecord): Evs {
  return { id, projectId: project.id, popId, number, note, version };
}

function spliceStatus(plan: PlanRecord | undefined): PopSpliceStatus {
  if (plan === undefined) return 'NOT_APPROVED';
  const progresses = plan.assignments.map(({ progress }) => progress);
  if (progresses.every(({ completed }) => completed)) return 'COMPLETED';
  const isStarted = progresses.some(({ completed, startedAt }) => completed || startedAt !== null);
  return isStarted ? 'IN_PROGRESS' : 'NOT_STARTED';
}
