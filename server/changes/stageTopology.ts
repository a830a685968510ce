import type { TopologyInput, TopologyPreview } from '../../src/core/contracts/technicalChanges.ts';
import type { Change } from '../Change.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { TechnicalChangeRecord } from '../records/corrections.ts';
import { findDuct, placeIdOf } from '../records/findPlace.ts';
import { findStaged } from '../records/findStaged.ts';
import { findWorkObject, type WorkPoint } from '../records/findWorkObject.ts';
import { nameCable } from '../records/nameCable.ts';
import type { CableRecord } from '../records/network.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { toWorkPoint } from '../records/toWorkPoint.ts';
import type { Store } from '../Store.ts';
import { describePoint } from '../views/describePoint.ts';
import { topologyImpactView } from '../views/topologyImpactView.ts';
import { makeCable } from './createCable.ts';
import { createRevision } from './createRevision.ts';
import { logActivity } from './logActivity.ts';
import type { Outcome } from './previewOnCopy.ts';
import { dropFromPlan } from './removeCable.ts';

type Point = TopologyInput['a'];

/**
 * Prepares a new route for a cable, or its replacement by another cable. Creates a draft for each affected plan.
 * The network and the plans in force don't change yet.
 */
export function stageTopology(
  store: Pick<Store, 'records'>,
  project: ProjectRecord,
  change: Change,
  cableId: string,
  input: TopologyInput,
): Outcome<Omit<TopologyPreview, 'token'>, TechnicalChangeRecord> {
  const cable = found(project.cables.get(cableId));
  nextVersion(cable.version, input.version);
  if (input.mode === 'REPLACE' && input.replacementDesignation === undefined) {
    throw new Refusal(400, 'VALIDATION_ERROR');
  }
  for (const point of [input.a, input.b]) found(findWorkObject(project, toWorkPoint(point)));
  const plans = findAffectedPlans(project, cable, input);
  const conflicts = findConflicts(project, cable, input, plans);
  const preview = { ...topologyImpactView(store, project, cable, input, plans), conflicts };
  const [blocker] = conflicts;
  if (blocker !== undefined) return { preview, blocker };

  const id = change.newId();
  const replacement = input.mode === 'REPLACE' ? makeReplacement(project, change, cable, input) : null;
  const { cableDesignation, lineIdentifier } = cable;
  const staged: TechnicalChangeRecord = {
    id,
    createdAt: change.at,
    cableId,
    replacementId: replacement?.id ?? null,
    formerDucts: [cable.ends[0].microductId, cable.ends[1].microductId],
    connection: { cableDesignation, lineIdentifier },
    input,
    planIds: plans.map(
      (plan) => draftForChange(project, change, plan, { id, input, cable, laid: replacement ?? cable }).id,
    ),
    version: 0,
    state: 'DRAFT',
  };
  project.technicalChanges.set(id, staged);
  const changes = { reason: input.reason, ...compareRuns(project, cable, input) };
  logActivity(project, change, 'TOPOLOGY_CHANGE_STAGED', 'CableConnection', cableId, changes);
  return { preview, result: staged };
}

/** Describes the cable and its ends before and after the change, for the history. */
export function compareRuns(
  project: ProjectRecord,
  cable: CableRecord,
  { a, b, replacementDesignation }: TopologyInput,
) {
  const name = nameCable(cable);
  const [endA, endB] = cable.ends;
  const describe = (cableDesignation: string, from: WorkPoint, to: WorkPoint) => ({
    cableDesignation,
    endA: describePoint(project, from).label,
    endB: describePoint(project, to).label,
  });
  return {
    before: describe(name, endA.point, endB.point),
    after: describe(replacementDesignation ?? name, toWorkPoint(a), toWorkPoint(b)),
  };
}

/** Whether one end of the cable moves to the place where the other end is now. */
export function isTurned({ ends: [from, to] }: CableRecord, { a, b }: TopologyInput): boolean {
  return a.id !== b.id && (a.id === to.point.id || b.id === from.point.id);
}

function findAffectedPlans(project: ProjectRecord, cable: CableRecord, input: TopologyInput): PlanRecord[] {
  return [...project.plans.values()].filter((plan) => isAffected(plan, cable, input));
}

/**
 * Whether a plan is approved and either contains the cable or belongs to an object where the cable will newly end.
 */
export function isAffected(plan: PlanRecord, cable: CableRecord, { a, b }: TopologyInput): boolean {
  const { ownerId, status } = plan;
  const isNewEnd =
    (ownerId === a.id || ownerId === b.id) && !cable.ends.some(({ point }) => point.id === ownerId);
  return cable.rezizCount !== null && status === 'APPROVED' && (hasCable(plan, cable) || isNewEnd);
}

function hasCable({ cables }: PlanRecord, { id }: CableRecord): boolean {
  return cables.some(({ cableId }) => cableId === id);
}

/** Codes of all conflicts. The server refuses with the first one if the user confirms anyway. */
function findConflicts(
  project: ProjectRecord,
  cable: CableRecord,
  input: TopologyInput,
  affected: readonly PlanRecord[],
): string[] {
  const { a, b, mode, swapSides, orientationConfirmed } = input;
  const isStaged = findStaged(project, cable.id) !== undefined;
  const drafts = [...project.plans.values()].filter(({ status }) => status === 'DRAFT');
  const isInTheWay = (draft: PlanRecord) =>
    hasCable(draft, cable) || affected.some(({ ownerId }) => ownerId === draft.ownerId);
  const runsPast = (point: Point) => {
    const duct = findDuct(project, point.microductId);
    const placeId = placeIdOf(project, toWorkPoint(point));
    return duct?.bundle.locations.some(({ objectId }) => objectId === placeId);
  };
  const isSame = [a, b].every((point, index) => {
    const end = cable.ends[index];
    return end?.point.id === point.id && end.microductId === point.microductId;
  });
  const conflicts: readonly (readonly [code: string, isMet: boolean])[] = [
    ['TECHNICAL_CHANGE_EXISTS', isStaged],
    // The drafts of an existing technical change are not an additional conflict.
    ['PLAN_DRAFT_EXISTS', !isStaged && drafts.some(isInTheWay)],
    ['SELF_CONNECTION', a.id === b.id],
    ['UNSUPPORTED_ENDPOINT_PAIR', a.type !== 'MUFFE' && b.type !== 'MUFFE'],
    ['DUCT_WRONG_LOCATION', [a, b].some((point) => point.microductId !== null && !runsPast(point))],
    ['ORIENTATION_CONFIRMATION_REQUIRED', (swapSides || isTurned(cable, input)) && !orientationConfirmed],
    // A correction must change something.
    ['VALIDATION_ERROR', mode === 'CORRECT' && isSame],
  ];
  return conflicts.filter(([, isMet]) => isMet).map(([code]) => code);
}

/** Creates a cable of the same construction on the same line. It joins the network when the change is applied. */
function makeReplacement(
  project: ProjectRecord,
  change: Change,
  cable: CableRecord,
  { a, b, replacementDesignation }: TopologyInput,
): CableRecord {
  const { lineIdentifier, rezizCount, fibersPerTube, origin, cableColor } = cable;
  const isConstructed = rezizCount !== null && fibersPerTube !== null;
  const replacement = makeCable(project, change, {
    a: toWorkPoint(a),
    b: toWorkPoint(b),
    lineIdentifier,
    construction: isConstructed ? { rezizCount, fibersPerTube } : null,
    ductIds: [a.microductId, b.microductId],
    fields: { cableDesignation: replacementDesignation, origin, cableColor },
  });
  project.cablesOutside.set(replacement.id, replacement);
  return replacement;
}

interface Rerouting extends Pick<TechnicalChangeRecord, 'id' | 'input'> {
  readonly cable: CableRecord;
  /** The cable in use after the change: the same one with other ends, or its replacement. */
  readonly laid: CableRecord;
}

/** Creates the revision of a plan that comes into force with a technical change. */
export function draftForChange(
  project: ProjectRecord,
  change: Change,
  plan: PlanRecord,
  { id, input, cable, laid }: Rerouting,
): PlanRecord {
  const draft = createRevision(project, change, plan, { technicalChangeId: id });
  reroute(change, draft, cable, laid, input);
  return draft;
}

/**
 * Adapts the draft to the new route. A cable that was in the plan and still ends at its owner keeps its splices.
 * Otherwise the cable is removed from the draft, and all tubes of the cable that will end there become stand-in
 * reserves.
 */
function reroute(
  change: Change,
  draft: PlanRecord,
  cable: CableRecord,
  laid: CableRecord,
  { a, b, newRole }: TopologyInput,
): void {
  const planned = draft.cables.find(({ cableId }) => cableId === cable.id);
  const isEnd = draft.ownerId === a.id || draft.ownerId === b.id;
  if (planned && isEnd && laid === cable) return;
  dropFromPlan(draft, cable);
  if (!isEnd) return;
  const role = draft.ownerKind === 'Pop' ? null : (planned?.role ?? newRole);
  draft.cables.push({ cableId: laid.id, role });
  for (const tubeId of laid.tubeIds) {
    draft.reserves.push({ id: change.newId(), tubeId, note: null, evsNumber: null, isStandIn: true });
  }
}
