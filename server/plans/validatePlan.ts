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

/** What a draft still lacks, and what its approval would do to finished work, as the network is now. */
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
  const seen = [
    [draft.id, draft.version],
    former && [former.id, former.version],
    finished.map(({ id, progress }) => [id, progress.version]),
  ];
  const validationToken = tokenOf(seen, validation);
  return { ...validation, validationToken } satisfies PlanValidation;
}

/** The codes of what is wrong, in the order in which one would mend it. */
function findErrors(project: ProjectRecord, draft: PlanRecord, former: PlanRecord | undefined): string[] {
  const { assignments, cables } = draft;
  const physical = cablesAt(project, draft.ownerId).filter(({ rezizCount }) => rezizCount !== null);
  const isHere = (cableId: string) => physical.some(({ id }) => id === cableId);
  const isPop = draft.ownerKind === 'Pop';
  const hasFreeTubes = findFreeTubes(project, draft).length > 0;
  // Where every tube is in reserve, nothing has to be spliced, and no cable has to lead on.
  const lacksSplices = assignments.length === 0 && hasFreeTubes;
  const lacksRole = (role: string) => !isPop && !cables.some((planned) => planned.role === role);
  const proposals = [...project.proposals.values()].filter(({ planId }) => planId === draft.id);
  const isCorrectionStale = draft.pendingCorrection && !isCorrectionFresh(project, draft.pendingCorrection);
  const failures: readonly (readonly [code: string, isFailing: boolean | null])[] = [
    // An object that has lost its last cable keeps a plan without any.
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

/** Every tube and every position is used once, and at a Muffe a splice leads from an incoming to an outgoing cable. */
function isMappingValid(project: ProjectRecord, plan: PlanRecord): boolean {
  const roleOf = (tubeId: string | null) =>
    plan.cables.find(({ cableId }) => cableId === project.tubes.get(tubeId ?? '')?.cableId)?.role;
  const leadsOn = ({ sourceTubeId, targetTubeId }: AssignmentRecord) =>
    roleOf(sourceTubeId) === 'INCOMING' && roleOf(targetTubeId) === 'OUTGOING';
  const taken = listTaken(plan);
  return (
    new Set(taken).size === taken.length && (plan.ownerKind === 'Pop' || plan.assignments.every(leadsOn))
  );
}
