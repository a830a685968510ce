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

/** Returns the cables that lead from the closure to the selected cabinet or other closure. */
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

/** Returns what to open once a cabinet or another closure is selected: its cable, if only one leads there. */
export function openFarPoint(
  cables: readonly PlanningCable[],
  ownerId: string,
  { targetKind, farPoint }: Pick<MuffePlanDraft, 'targetKind' | 'farPoint'>,
): MuffePlace {
  if (farPoint === ownerId) return { targetKind, farPoint: '', feeder: '' };
  const [feeder, ...others] = listFeeders(cables, { targetKind, farPoint });
  return { targetKind, farPoint, feeder: feeder && others.length === 0 ? feeder.id : '' };
}

/** Returns what to open once a cable is selected. */
export function openFeeder({ id, kvzId, ends }: PlanningCable, ownerId: string): MuffePlace {
  if (kvzId) return { targetKind: 'kvz', farPoint: kvzId, feeder: id };
  const farEnd = ends.find(({ endpoint }) => endpoint.type === 'MUFFE' && endpoint.id !== ownerId);
  return { targetKind: 'muffen', farPoint: farEnd?.endpoint.id ?? '', feeder: id };
}

/** Returns the cables whose tubes can be spliced to the feeder. */
export function listTrunks(
  cables: readonly PlanningCable[],
  feeder: PlanningCable,
): readonly PlanningCable[] {
  return cables.filter(({ id, kvzId }) => id !== feeder.id && !kvzId);
}

/**
 * Returns the tubes that have neither a saved or selected splice nor a saved reserve. Tubes that are only selected
 * as reserve still count as remaining.
 */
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

/** Returns the ids of the feeders' tubes whose splice is saved, or selected and can be saved. */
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
  /** Number of tubes that need a splice. */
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

/** Whether the cable leads to a cabinet whose tubes in use haven't been selected yet. */
export function isCabinetUnset({ kvzId, kvzPlanConfigured }: PlanningCable): boolean {
  return Boolean(kvzId) && !kvzPlanConfigured;
}

/**
 * Counts the spliced tubes of all cables that leave the closure. A cable to another closure is only included once
 * it has a splice, or while it is shown.
 */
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
