import type {
  MuffeWorkspace,
  PopWorkspace,
  WorkspaceSaved,
} from '../../src/core/contracts/networkPlanning.ts';
import { networkFor } from '../plans/networkFor.ts';
import { findWorkspacePlan, validateWorkspacePlan } from '../plans/workspacePlan.ts';
import { found } from '../Refusal.ts';
import { cablesAt } from '../records/cablesAt.ts';
import { findPosition } from '../records/findPlan.ts';
import type { PlanOwner, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { cableView } from './cableView.ts';

/** Data for planning a closure or POP: its cables and tubes, and the splices and reserves planned so far. */
export function workspaceView(
  store: Store,
  project: ProjectRecord,
  { ownerKind, ownerId }: PlanOwner,
): MuffeWorkspace | PopWorkspace {
  const plan = findWorkspacePlan(project, ownerId);
  const network = plan ? networkFor(project, plan) : project;
  const cables = cablesAt(network, ownerId);
  const tubeOf = (tubeId: string | null) => {
    const { id, cableId, number, rezizCount } = found(project.tubes.get(tubeId ?? ''));
    return { id, connectionId: cableId, number, rezizCount };
  };
  const splices = plan?.assignments ?? [];
  const workspace = {
    cables: cables.map((cable) => cableView(store, network, cable)),
    tubes: cables.flatMap(({ tubeIds }) => tubeIds.map(tubeOf)),
    reserves: (plan?.reserves ?? []).map(({ tubeId }) => ({ tubeId })),
    plan: plan
      ? {
          id: plan.id,
          version: plan.version,
          status: plan.status,
          replacesPlanId: plan.replacesPlanId,
          technicalChangeId: plan.technicalChangeId,
        }
      : null,
    validation: validateWorkspacePlan(project, plan) ?? null,
  };
  if (ownerKind === 'Pop') {
    const { designation, address } = found(project.pops.get(ownerId));
    return {
      ...workspace,
      owner: { designation, address },
      assignments: splices.map((splice) => {
        const { id, sourceTubeId } = splice;
        const { evs, cassette, position } = findPosition(project, splice);
        return {
          id,
          sourceTubeId,
          sourceTube: tubeOf(sourceTubeId),
          evs: evs && { number: evs.number },
          cassette: cassette && { number: cassette.number },
          position: position && { code: position.code },
        };
      }),
    };
  }
  const { designation, schachtId } = found(project.muffen.get(ownerId));
  const { number, address } = found(project.schachts.get(schachtId));
  return {
    ...workspace,
    owner: { designation, schacht: { number, address } },
    assignments: splices.map(({ id, sourceTubeId, targetTubeId }) => ({
      id,
      sourceTubeId,
      targetTubeId: found(targetTubeId),
      sourceTube: tubeOf(sourceTubeId),
      targetTube: tubeOf(targetTubeId),
    })),
  };
}

/** The answer to a save: the version for the next request, and whether the plan can be approved. */
export function workspaceSaved(project: ProjectRecord, plan: PlanRecord): WorkspaceSaved {
  return { version: plan.version, validation: validateWorkspacePlan(project, plan) ?? null };
}
