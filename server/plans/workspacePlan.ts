import { cablesAt } from '../records/cablesAt.ts';
import { findActivePlan, findDraft } from '../records/findPlan.ts';
import type { CableRecord } from '../records/network.ts';
import type { PlanCableRecord, PlanOwner, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { measureDistances } from './measureDistances.ts';
import { validatePlan } from './validatePlan.ts';

/**
 * For guided planning of a closure or POP, which has no steps for choosing cables or confirming the distribution.
 * Every cable with tubes that ends there belongs to the plan, and approving the plan confirms the distribution.
 */

/** The draft, or the approved plan if there is no draft. */
export function findWorkspacePlan(project: ProjectRecord, ownerId: string): PlanRecord | undefined {
  return findDraft(project, ownerId) ?? findActivePlan(project, ownerId);
}

/** Checks a draft. Undefined if guided planning can't change the plan. */
export function validateWorkspacePlan(project: ProjectRecord, plan: PlanRecord | undefined) {
  if (plan === undefined || findProtection(plan) !== undefined) return undefined;
  const missing = listOwnerCables(project, plan)
    .filter(({ id }) => !plan.cables.some(({ cableId }) => cableId === id))
    .map((cable): PlanCableRecord => ({ cableId: cable.id, role: chooseRole(project, plan, cable) }));
  const cables = [...plan.cables, ...missing];
  return validatePlan(project, { ...plan, cables, distributionConfirmed: true });
}

/** The code of the reason why guided planning can't change a plan, if any. */
export function findProtection({
  status,
  replacesPlanId,
  technicalChangeId,
}: PlanRecord): string | undefined {
  if (status !== 'DRAFT') return 'PLAN_IMMUTABLE';
  return replacesPlanId === null && technicalChangeId === null ? undefined : 'CREATE_PLAN_REVISION';
}

export function listOwnerCables(project: ProjectRecord, { ownerId }: PlanOwner): CableRecord[] {
  return cablesAt(project, ownerId).filter(({ rezizCount }) => rezizCount !== null);
}

/**
 * A cable that leads to a cabinet or away from the nearest POP is outgoing, any other is incoming. Null at a POP.
 */
export function chooseRole(
  project: ProjectRecord,
  { ownerKind, ownerId }: PlanOwner,
  cable: CableRecord,
): PlanCableRecord['role'] {
  if (ownerKind === 'Pop') return null;
  const distances = measureDistances(project.cables.values());
  const here = distances.get(ownerId);
  const leadsOn = cable.ends.some(
    ({ point: { kind, id } }) => kind === 'Kvz' || (here !== undefined && (distances.get(id) ?? 0) > here),
  );
  return leadsOn ? 'OUTGOING' : 'INCOMING';
}
