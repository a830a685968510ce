import { sendWrite } from '../../core/api/serverWrite.ts';
import type { PlanCableRole } from '../../core/contracts/enumerations.ts';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import type { PlanningContext } from '../../core/contracts/planning.ts';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { ensurePlanCable } from '../../splice-plans/ensurePlanCable.ts';
import type { SplicePlan } from '../../splice-plans/panel/planParts.ts';

interface WantedCable {
  readonly connectionId: string;
  readonly role: PlanCableRole;
}

/** Writes on a draft, which takes in the cables first that it lacks for that. */
export function useDraftWrite(plan: SplicePlan, cables: readonly WantedCable[]) {
  return useRezizMutation(async (write) => {
    let { version } = plan;
    for (const cable of cables)
      version = await ensurePlanCable({ ...describeDraft(plan), ...cable, version });
    return sendWrite({ ...write, body: { ...write.body, version } });
  });
}

/** A draft as `ensurePlanCable` wants to know it. */
export function describeDraft(plan: SplicePlan) {
  return {
    projectId: plan.projectId,
    planId: plan.id,
    planKind: 'popId' in plan ? 'Pop' : 'Muffe',
    context: { roles: rolesOf(plan) },
    version: plan.version,
  } as const;
}

/** A cable in the role that it has in the plan: with another one, its splices would lead the wrong way. */
export function keepRole(plan: SplicePlan, { id, kvzId }: Pick<PlanningCable, 'id' | 'kvzId'>): WantedCable {
  const planned = rolesOf(plan).find(({ connectionId }) => connectionId === id);
  return { connectionId: id, role: planned?.role ?? (kvzId === null ? 'INCOMING' : 'OUTGOING') };
}

function rolesOf({ cables }: SplicePlan): PlanningContext['roles'] {
  return cables;
}
