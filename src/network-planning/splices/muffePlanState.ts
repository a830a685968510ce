import type {
  MuffeSaveInput,
  MuffeWorkspace,
  PlanningCable,
  PlanningTube,
} from '../../core/contracts/networkPlanning.ts';
import { listTakenTubes } from '../listTakenTubes.ts';
import type { PairFault } from './findFaultyPairs.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import { findTrunkTube, listActiveTubes } from './muffeMapping.ts';
import type { MuffeChoices, MuffePlace, MuffePlanDraft } from './muffePlanDraft.ts';

/** The cables of a closure that lead to the chosen cabinet or on to the chosen closure. */
export function listFeeders(
  cables: readonly PlanningCable[],
  { targetKind, farPoint }: Pick<MuffePlanDraft, 'targetKind' | 'farPoint'>,
): readonly PlanningCable[] {
  if (!farPoint) return [];
  return targetKind === 'kvz'
    ? cables.filter(({ kvzId }) => kvzId === farPoint)
    : cables.filter(({ ends }) =>
        ends.some(({ endpoint }) => endpoint.type === 'MUFFE' && endpoint.id === farPoint),
      );
}

/** Where one goes by choosing a cabinet or another closure: at once to the cable, where only one leads there. */
export function openFarPoint(
  cables: readonly PlanningCable[],
  ownerId: string,
  { targetKind, farPoint }: Pick<MuffePlanDraft, 'targetKind' | 'farPoint'>,
): MuffePlace {
  if (farPoint === ownerId) return { targetKind, farPoint: '', feeder: '' };
  const [feeder, ...others] = listFeeders(cables, { targetKind, farPoint });
  return { targetKind, farPoint, feeder: feeder && others.length === 0 ? feeder.id : '' };
}

/** The same by choosing the cable. */
export function openFeeder({ id, kvzId, ends }: PlanningCable, ownerId: string): MuffePlace {
  if (kvzId) return { targetKind: 'kvz', farPoint: kvzId, feeder: id };
  const farEnd = ends.find(({ endpoint }) => endpoint.type === 'MUFFE' && endpoint.id !== ownerId);
  return { targetKind: 'muffen', farPoint: farEnd?.endpoint.id ?? '', feeder: id };
}

/** The cables whose tubes the feeder can take. */
export function listTrunks(
  cables: readonly PlanningCable[],
  feeder: PlanningCable,
): readonly PlanningCable[] {
  return cables.filter(({ id, kvzId }) => id !== feeder.id && !kvzId);
}

/** The tubes that are neither spliced nor in reserve, also not by what is chosen; those to be reserved count as remaining. */
export function listRemainingTubes(
  workspace: MuffeWorkspace,
  { mapping }: Pick<MuffeChoices, 'mapping'>,
  tubes: TubeIndex,
): readonly PlanningTube[] {
  const taken = listTakenTubes(workspace);
  for (const [feederTubeId, choice] of Object.entries(mapping)) {
    taken.add(feederTubeId);
    const trunkTube = findTrunkTube(tubes, choice);
    if (trunkTube) taken.add(trunkTube.id);
  }
  return workspace.tubes.filter(({ id }) => !taken.has(id));
}

/** Ids of the feeders' tubes that lead on: saved, or chosen so that they can be saved. */
export function listConnected(
  { assignments }: Pick<MuffeWorkspace, 'assignments'>,
  { mapping }: Pick<MuffeChoices, 'mapping'>,
  faults: ReadonlyMap<string, PairFault>,
): ReadonlySet<string> {
  const chosen = Object.keys(mapping).filter((feederTubeId) => !faults.has(feederTubeId));
  return new Set([...assignments.map(({ targetTubeId }) => targetTubeId), ...chosen]);
}

export interface MeasuredFeeder {
  readonly feeder: PlanningCable;
  readonly done: number;
  /** The tubes that are to lead on. */
  readonly total: number;
}

export function measureFeeder(
  feeder: PlanningCable,
  connected: ReadonlySet<string>,
  tubes: TubeIndex,
): MeasuredFeeder {
  const active = listActiveTubes(feeder, tubes);
  return { feeder, done: active.filter(({ id }) => connected.has(id)).length, total: active.length };
}

/** Whether nobody has said yet which tubes the cabinet at the cable's end uses. */
export function isCabinetUnset({ kvzId, kvzPlanConfigured }: PlanningCable): boolean {
  return Boolean(kvzId) && !kvzPlanConfigured;
}

/** All cables that lead on from the closure: to its cabinets, and to closures once tubes lead there. */
export function measureFeeders(
  cables: readonly PlanningCable[],
  shown: PlanningCable | undefined,
  connected: ReadonlySet<string>,
  tubes: TubeIndex,
): readonly MeasuredFeeder[] {
  return cables
    .map((cable) => measureFeeder(cable, connected, tubes))
    .filter(({ feeder, done }) => feeder.kvzId || done > 0 || feeder === shown);
}

export function listPairs(
  { mapping }: Pick<MuffeChoices, 'mapping'>,
  tubes: TubeIndex,
): MuffeSaveInput['pairs'] {
  return Object.entries(mapping).flatMap(([targetTubeId, choice]) => {
    const source = findTrunkTube(tubes, choice);
    return source ? [{ sourceTubeId: source.id, targetTubeId }] : [];
  });
}
