import type { PlanCableRole } from '../../src/core/contracts/enumerations.ts';
import type { Change } from '../Change.ts';
import {
  chooseRole,
  findProtection,
  findWorkspacePlan,
  listOwnerCables,
  validateWorkspacePlan,
} from '../plans/workspacePlan.ts';
import { Refusal } from '../Refusal.ts';
import { isKeptByCabinet } from '../records/findFeed.ts';
import type { PlanOwner, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { addSplices } from './addSplices.ts';
import { approvePlan } from './approvePlan.ts';
import { createDraft, includeCable, reserveTubes } from './changeDraft.ts';

/** The plan that the user saw, or null values if there was none. */
export interface SeenPlan {
  readonly planId: string | null;
  readonly version: number | null;
}

interface TubeChoices {
  /** Tubes and positions of the new splices. */
  readonly places: Parameters<typeof addSplices>[3]['places'];
  readonly reserveTubeIds: readonly string[];
}

/**
 * Returns the owner's draft, or creates one if there is none. Refuses if the plan isn't the one that the user saw.
 */
export function openWorkspaceDraft(
  project: ProjectRecord,
  change: Change,
  owner: PlanOwner,
  seen: SeenPlan,
): PlanRecord {
  return findSeenDraft(project, owner, seen) ?? createDraft(project, change, owner, null);
}

/** Adds every missing cable to the draft. At a Muffe, the new splices determine the cables' roles. */
export function includeOwnerCables(
  project: ProjectRecord,
  draft: PlanRecord,
  change: Change,
  rolesById: ReadonlyMap<string, PlanCableRole> = new Map(),
): void {
  for (const cable of listOwnerCables(project, draft)) {
    const planned = draft.cables.find(({ cableId }) => cableId === cable.id);
    const role = rolesById.get(cable.id) ?? planned?.role ?? chooseRole(project, draft, cable);
    if (planned?.role === role) continue;
    const input = { version: draft.version, ...(role && { role }) };
    includeCable(project, draft, change, cable.id, input);
  }
}

/** Adds splices and reserves to the draft. Each splice waits until the KVz behind it is ready. */
export function allocateTubes(
  project: ProjectRecord,
  draft: PlanRecord,
  change: Change,
  { places, reserveTubeIds }: TubeChoices,
): void {
  for (const { sourceTubeId, targetTubeId } of places) {
    checkCabinetUse(project, sourceTubeId);
    checkCabinetUse(project, targetTubeId);
  }
  if (places.length > 0) {
    addSplices(project, draft, change, { version: draft.version, deriveDependencies: true, places });
  }
  if (reserveTubeIds.length > 0) {
    const reserves = { version: draft.version, tubeIds: [...reserveTubeIds], note: null };
    reserveTubes(project, draft, change, reserves);
  }
}

/**
 * Refuses a tube that leads to a KVz if the KVz keeps it for later, or if nobody has chosen yet which tubes the KVz
 * uses.
 */
function checkCabinetUse(project: ProjectRecord, tubeId: string | null | undefined): void {
  const tube = project.tubes.get(tubeId ?? '');
  const cable = project.cables.get(tube?.cableId ?? '');
  if (!tube || !cable?.ends.some(({ point }) => point.kind === 'Kvz')) return;
  if (cable.kvzPlan === null) throw new Refusal(409, 'KVZ_PLAN_REQUIRED');
  if (isKeptByCabinet({ cable }, tube)) throw new Refusal(409, 'KVZ_GROUP_RESERVED');
}

/** Confirms the distribution and puts the draft in force. */
export function approveWorkspacePlan(
  project: ProjectRecord,
  change: Change,
  owner: PlanOwner,
  seen: SeenPlan,
): PlanRecord {
  const draft = findSeenDraft(project, owner, seen);
  if (!draft || !validateWorkspacePlan(project, draft)?.valid) throw new Refusal(409, 'PLAN_INVALID');
  draft.distributionConfirmed = true;
  approvePlan(project, change, draft, undefined);
  return draft;
}

function findSeenDraft(
  project: ProjectRecord,
  { ownerId }: PlanOwner,
  { planId, version }: SeenPlan,
): PlanRecord | undefined {
  const plan = findWorkspacePlan(project, ownerId);
  if (planId !== (plan?.id ?? null)) throw new Refusal(409, 'STALE_WRITE');
  const protection = plan && findProtection(plan);
  if (protection !== undefined) throw new Refusal(409, protection);
  if (version !== (plan?.version ?? null)) throw new Refusal(409, 'STALE_WRITE');
  return plan;
}
