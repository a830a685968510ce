/*
 * Judges a draft against the network and the active plan of the same owner, without changing
 * either. The active plan feeds both the comparison of splices and the error list, and the draft
 * is valid only if that list is empty. The result is then hashed together with the versions it was
 * based on, which ties a confirmation to exactly this state.
 */
import type { PlanValidation } from '../../src/core/contracts/splicePlans.ts';
import { cablesAt } from '../records/cablesAt.ts';
import { findActivePlan, findPosition } from '../records/findPlan.ts';
import type { AssignmentRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { comparePlans } from './comparePlans.ts';
import { findFreeTubes } from './findFreeTubes.ts';
import { isCorrectionFresh } from './isCorrectionFresh.ts';
import { listTaken } from './listTaken.ts';
import { tokenOf } from './tokenOf.ts';

/** Checks whether a draft can be approved, and what its approval would do to completed splices. */
export function validatePlan(project: ProjectRecord, draft: PlanRecord) {
  const former = findActivePlan(project, draft.ownerId);
  const comparison = comparePlans(former, draft);
  const errors = findErrors(project, draft, former);
  const validation = {
    valid: errors.length === 0,
    errors,
    unallocated: findFreeTubes(project, draft).length,
    required: draft.assignments.length,
    completedResetCount: comparison.completedBefore,
    changedCompletedCount: comparison.changedCompleted,
    unchangedCompletedCount: comparison.unchangedCompleted,
    comparison,
    replacement: former !== undefined,
  };
  const finished = former?.assignments.filter(({ progress }) => progress.completed) ?? [];
  // The counts in the result can stay equal while the data behind them changes. Versions of both
  // plans and of each finished splice's progress are therefore hashed too, so any such change
  // yields another token.
  const seen = [
    [draft.id, draft.version],
    former && [former.id, former.version],
    finished.map(({ id, progress }) => [id, progress.version]),
  ];
  const validationToken = tokenOf(seen, validation);
  return { ...validation, validationToken } satisfies PlanValidation;
}

/** Error codes, in the order in which a user would fix them. */
function findErrors(project: ProjectRecord, draft: PlanRecord, former: PlanRecord | undefined): string[] {
  const { assignments, cables } = draft;
  // Cables without a rezizCount don't count as present, so a draft that contains one gets
  // CABLE_UNAVAILABLE.
  const physical = cablesAt(project, draft.ownerId).filter(({ rezizCount }) => rezizCount !== null);
  const isHere = (cableId: string) => physical.some(({ id }) => id === cableId);
  const isPop = draft.ownerKind === 'Pop';
  const hasFreeTubes = findFreeTubes(project, draft).length > 0;
  // A plan that only reserves tubes needs no splices, and therefore no incoming and outgoing cables.
  const lacksSplices = assignments.length === 0 && hasFreeTubes;
  // Never true at a POP, where cables need no role. Elsewhere, a draft with free tubes, no splices
  // and only an INCOMING cable gets NO_OUTGOING and NO_ASSIGNMENTS, but not NO_INCOMING.
  const lacksRole = (role: string) => !isPop && !cables.some((planned) => planned.role === role);
  const proposals = [...project.proposals.values()].filter(({ planId }) => planId === draft.id);
  const isCorrectionStale = draft.pendingCorrection && !isCorrectionFresh(project, draft.pendingCorrection);
  // The flag may be null because isCorrectionStale is null for a draft without a pending
  // correction. The filter below treats that as passing.
  const failures: readonly (readonly [code: string, isFailing: boolean | null])[] = [
    // An object that has lost its last cable can have a new plan without cables.
    ['NO_CABLES', cables.length === 0 && (former === undefined || physical.length > 0)],
    ['NO_INCOMING', lacksSplices && lacksRole('INCOMING')],
    ['NO_OUTGOING', lacksSplices && lacksRole('OUTGOING')],
    ['NO_ASSIGNMENTS', lacksSplices && !isPop],
    ['CABLE_UNAVAILABLE', cables.some(({ cableId }) => !isHere(cableId))],
    ['MISSING_CABLES', isPop && physical.some(({ id }) => !cables.some(({ cableId }) => cableId === id))],
    ['INVALID_MAPPING', !isMappingValid(project, draft)],
    ['INCOMPLETE_POSITIONS', isPop && assignments.some((splice) => !findPosition(project, splice).position)],
    ['UNALLOCATED_TUBES', hasFreeTubes],
    ['UNRESOLVED_PROPOSALS', proposals.some(({ state }) => state === 'OPEN')],
    ['DISTRIBUTION_UNCONFIRMED', !draft.distributionConfirmed],
    ['ACTIVE_PLAN_CHANGED', draft.replacesPlanId !== (former?.id ?? null) || isCorrectionStale],
  ];
  return failures.filter(([, isFailing]) => isFailing).map(([code]) => code);
}

/** Whether each tube and position is used once. At a Muffe, splices must join an incoming and an outgoing cable. */
function isMappingValid(project: ProjectRecord, plan: PlanRecord): boolean {
  // A tube that the project doesn't know has no cable, hence no role, and its splice fails at a
  // Muffe.
  const roleOf = (tubeId: string | null) =>
    plan.cables.find(({ cableId }) => cableId === project.tubes.get(tubeId ?? '')?.cableId)?.role;
  const leadsOn = ({ sourceTubeId, targetTubeId }: AssignmentRecord) =>
    roleOf(sourceTubeId) === 'INCOMING' && roleOf(targetTubeId) === 'OUTGOING';
  const taken = listTaken(plan);
  return (
    new Set(taken).size === taken.length && (plan.ownerKind === 'Pop' || plan.assignments.every(leadsOn))
  );
}
