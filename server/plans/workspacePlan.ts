import { cablesAt } from '../records/cablesAt.ts';
import { findActivePlan, findDraft } from '../records/findPlan.ts';
import type { CableRecord } from '../records/network.ts';
import type { PlanCableRecord, PlanOwner, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { measureDistances } from './measureDistances.ts';
import { validatePlan } from './validatePlan.ts';

/**
 * Guided planning of a closure or POP. It knows no step for choosing cables or confirming the distribution: every cable
 * with tubes that ends there belongs to the plan, and whoever approves it confirms how they are used.
 */

/** The draft, else the plan in force. */
export function findWorkspacePlan(project: ProjectRecord, ownerId: string): PlanRecord | undefined {
  return findDraft(project, ownerId) ?? findActivePlan(project, ownerId);
}

/** What the draft still lacks; undefined where it isn't for guided planning to approve. */
export function validateWorkspacePlan(project: ProjectRecord, plan: PlanRecord | undefined) {
  if (plan === undefined || findProtection(plan) !== undefined) return undefined;
  const missing = listOwnerCables(project, plan)
    .filter(({ id }) => !plan.cables.some(({ cableId }) => cableId === id))
    .map((cable): PlanCableRecord => ({ cableId: cable.id, role: chooseRole(project, plan, cable) }));
  const cables = [...plan.cables, ...missing];
  return validatePlan(project, { ...plan, cables, distributionConfirmed: true });
}

/** The code of what keeps guided planning from changing a plan, if anything does. */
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

/** Fibres come in from where the nearest POP is. */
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
