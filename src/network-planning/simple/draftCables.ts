import type { PlanCableRole } from '../../core/contracts/enumerations.ts';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import type { PlanningContext } from '../../core/contracts/planning.ts';
import type { SplicePlan } from '../../splice-plans/panel/planParts.ts';

/** A cable that a write needs in the draft. */
export interface WantedCable {
  readonly connectionId: string;
  readonly role: PlanCableRole;
}

/** A draft as `ensurePlanCable` wants to know it. */
export function describeDraft(plan: SplicePlan) {
  return {
    projectId: plan.projectId,
    planId: plan.id,
    planKind: 'popId' in plan ? 'Pop' : 'Muffe',
    context: { roles: plan.cables },
    version: plan.version,
  } as const;
}

/** A cable in the role that it has in the plan: in another one, its splices would lead the wrong way. */
export function keepRole(
  roles: PlanningContext['roles'],
  { id, kvzId }: Pick<PlanningCable, 'id' | 'kvzId'>,
): WantedCable {
  const planned = roles.find(({ connectionId }) => connectionId === id);
  return { connectionId: id, role: planned?.role ?? (kvzId === null ? 'INCOMING' : 'OUTGOING') };
}
