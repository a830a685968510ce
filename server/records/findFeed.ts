import { found, Refusal } from '../Refusal.ts';
import { findActivePlan } from './findPlan.ts';
import type { CableRecord, KvzRecord, MuffeRecord, TubeRecord } from './network.ts';
import type { AssignmentRecord, PlanRecord } from './plans.ts';
import type { ProjectRecord } from './project.ts';

/** The cable from a closure to a cabinet, and the closure's approved plan, whose reserves can feed the cabinet. */
export interface CabinetFeed {
  readonly muffe: MuffeRecord;
  readonly kvz: KvzRecord;
  readonly cable: CableRecord;
  readonly plan: PlanRecord;
}

export interface FeedIds {
  readonly muffeId: string;
  readonly kvzId: string;
  readonly targetConnectionId: string;
}

/** Only tubes of this size are allocated to cabinets. */
const fibersPerTube = 12;

export function findFeed(
  project: ProjectRecord,
  { muffeId, kvzId, targetConnectionId }: FeedIds,
): CabinetFeed {
  const muffe = found(project.muffen.get(muffeId));
  const kvz = found(project.kvz.get(kvzId));
  const cable = found(project.cables.get(targetConnectionId));
  const isBetween = [muffeId, kvzId].every((id) => cable.ends.some(({ point }) => point.id === id));
  if (!isBetween || cable.fibersPerTube !== fibersPerTube) {
    throw new Refusal(409, 'CONFIRMED_KVZ_CABLE_REQUIRED');
  }
  const plan = findActivePlan(project, muffeId);
  if (plan === undefined) throw new Refusal(409, 'APPROVED_MUFFE_PLAN_REQUIRED');
  return { muffe, kvz, cable, plan };
}

/** Reserved tubes with 12 fibres that belong to the plan's incoming cables. */
export function listReserves(project: ProjectRecord, { cables, reserves }: PlanRecord): TubeRecord[] {
  const incoming = cables.filter(({ role }) => role === 'INCOMING').map(({ cableId }) => cableId);
  return reserves
    .flatMap(({ tubeId }) => project.tubes.get(tubeId) ?? [])
    .filter(({ cableId, rezizCount }) => incoming.includes(cableId) && rezizCount === fibersPerTube)
    .sort((a, b) => a.number - b.number);
}

/** The tubes of the cable to the cabinet that have no splice at the closure. */
export function listOpenTubes(project: ProjectRecord, { cable, plan }: CabinetFeed): TubeRecord[] {
  const spliced = new Set(plan.assignments.map(({ targetTubeId }) => targetTubeId));
  return cable.tubeIds.filter((id) => !spliced.has(id)).flatMap((id) => project.tubes.get(id) ?? []);
}

/** Whether the cabinet keeps a tube of its cable unused for now. */
export function isKeptByCabinet(
  { cable: { kvzPlan } }: Pick<CabinetFeed, 'cable'>,
  { number }: TubeRecord,
): boolean {
  return kvzPlan !== null && !kvzPlan.activeGroups.includes(number);
}

/** The splices that lead to the cabinet, through any of its cables. */
export function listFeedingSplices(project: ProjectRecord, { kvz, plan }: CabinetFeed): AssignmentRecord[] {
  return plan.assignments.filter(({ targetTubeId }) => {
    const cable = project.cables.get(project.tubes.get(targetTubeId ?? '')?.cableId ?? '');
    return cable?.ends.some(({ point }) => point.id === kvz.id);
  });
}
