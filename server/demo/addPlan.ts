import type { PlanCableRole, PositionCode, SplicePlanStatus } from '../../src/core/contracts/enumerations.ts';
import type { Change } from '../Change.ts';
import { createSplice } from '../changes/createSplice.ts';
import { found } from '../Refusal.ts';
import { cablesAt } from '../records/cablesAt.ts';
import type { CableRecord, EvsRecord } from '../records/network.ts';
import type { AssignmentRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

export type Tube = readonly [cable: CableRecord, number: number];
export type Position = readonly [evs: EvsRecord, cassette: 1 | 2 | 3, code: PositionCode];

export interface DemoSplice {
  readonly source: Tube;
  readonly target?: Tube;
  readonly position?: Position;
  readonly requiresKvzReady?: boolean;
}

export interface DemoPlan {
  readonly owner: { readonly kind: 'Muffe' | 'Pop'; readonly id: string };
  readonly revision?: number;
  readonly status: SplicePlanStatus;
  readonly replaces?: PlanRecord;
  readonly cables: readonly (readonly [cable: CableRecord, role: PlanCableRole | null])[];
  readonly splices: readonly DemoSplice[];
}

/** Adds a revision of a splice plan. Unless it is a draft, all tubes without a splice are reserved. */
export function addPlan(project: ProjectRecord, change: Change, input: DemoPlan): PlanRecord {
  const { owner, revision = 1, status, replaces } = input;
  const isDraft = status === 'DRAFT';
  const plan: PlanRecord = {
    id: change.newId(),
    ownerKind: owner.kind,
    ownerId: owner.id,
    revision,
    createdAt: change.at,
    updatedAt: change.at,
    approvedAt: isDraft ? null : change.at,
    replacesPlanId: replaces?.id ?? null,
    status,
    version: isDraft ? 0 : 1,
    distributionConfirmed: !isDraft,
    note: null,
    knownCableIds: cablesAt(project, owner.id).map(({ id }) => id),
    technicalChangeId: null,
    pendingCorrection: null,
    cables: [],
    assignments: [],
    reserves: [],
  };
  project.plans.set(plan.id, plan);
  addToPlan(plan, change, input);
  return plan;
}

export function addToPlan(
  plan: PlanRecord,
  change: Change,
  { cables, splices }: Pick<DemoPlan, 'cables' | 'splices'>,
): AssignmentRecord[] {
  const assignments = splices.map((splice) => createAssignment(change, splice));
  const taken = new Set(
    assignments.flatMap(({ sourceTubeId, targetTubeId }) => [sourceTubeId, targetTubeId]),
  );
  const left = cables.flatMap(([cable]) => cable.tubeIds).filter((tubeId) => !taken.has(tubeId));
  const reserved = plan.status === 'DRAFT' ? [] : left;
  plan.cables.push(...cables.map(([cable, role]) => ({ cableId: cable.id, role })));
  plan.assignments.push(...assignments);
  plan.reserves.push(
    ...reserved.map((tubeId) => ({ id: change.newId(), tubeId, note: null, evsNumber: null })),
  );
  return assignments;
}

/** Splices successive tubes of two cables, beginning with `source` and `target`. */
export function spliceRange(source: Tube, target: Tube, count: number): DemoSplice[] {
  return Array.from({ length: count }, (_, index) => ({
    source: [source[0], source[1] + index],
    target: [target[0], target[1] + index],
  }));
}

/** Marks a completed splice as carried over from the former revision. */
export function carryOver(splice: AssignmentRecord, former: PlanRecord, source: AssignmentRecord): void {
  source.progress = { ...splice.progress };
  splice.progress.completionSource = 'CARRIED';
  splice.progress.carriedFrom = {
    assignmentId: source.id,
    planId: former.id,
    confirmedAt: splice.progress.updatedAt,
    reason: 'Spleißung unverändert',
  };
}

function createAssignment(change: Change, splice: DemoSplice): AssignmentRecord {
  const { source, target, position, requiresKvzReady = false } = splice;
  const cassette = position?.[0].cassettes.find(({ number }) => number === position[1]);
  return createSplice(change, {
    sourceTubeId: tubeId(source),
    targetTubeId: target === undefined ? null : tubeId(target),
    evsId: position?.[0].id ?? null,
    cassetteId: cassette?.id ?? null,
    positionId: cassette?.positions.find(({ code }) => code === position?.[2])?.id ?? null,
    requiresKvzReady,
  });
}

function tubeId([cable, number]: Tube): string {
  return found(cable.tubeIds[number - 1]);
}
