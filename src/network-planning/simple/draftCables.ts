import type { PlanCableRole } from '../../core/contracts/enumerations.ts';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import type { PlanningContext } from '../../core/contracts/planning.ts';
import type { SplicePlan } from '../../splice-plans/panel/planParts.ts';

/** A cable that a draft has to include before a write. */
export interface WantedCable {
  readonly connectionId: string;
  readonly role: PlanCableRole;
}

/** Returns the data about a draft that `ensurePlanCable` needs. */
export function describeDraft(plan: SplicePlan) {
  return {
    projectId: plan.projectId,
    planId: plan.id,
    planKind: 'popId' in plan ? 'Pop' : 'Muffe',
    context: { roles: plan.cables },
    version: plan.version,
  } as const;
}

/**
 * Returns a cable with its role in the plan, or with the usual role if the plan lacks the cable. In the other role,
 * its splices would lead the wrong way.
 */
export function keepRole(
  roles: PlanningContext['roles'],
  { id, kvzId }: Pick<PlanningCable, 'id' | 'kvzId'>,
): WantedCable {
  const planned = roles.find(({ connectionId }) => connectionId === id);
  return { connectionId: id, role: planned?.role ?? (kvzId === null ? 'INCOMING' : 'OUTGOING') };
}
