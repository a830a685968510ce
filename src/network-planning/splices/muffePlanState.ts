import type {
  MuffeSaveInput,
  MuffeWorkspace,
  PlanningCable,
  PlanningTube,
} from '../../core/contracts/networkPlanning.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import { findTrunkTube, listActiveTubes } from './muffeMapping.ts';
import { listTakenTubes, type MuffeChoices, type MuffePlanDraft } from './muffePlanDraft.ts';

/** The cables of a closure that lead to the chosen cabinet or on to the chosen closure. */
export function listFeeders(
  cables: readonly PlanningCable[],
  { ownerId, targetKind, farPoint }: Pick<MuffePlanDraft, 'ownerId' | 'targetKind' | 'farPoint'>,
): readonly PlanningCable[] {
  if (!farPoint || farPoint === ownerId) return [];
  return targetKind === 'kvz'
    ? cables.filter(({ kvzId }) => kvzId === farPoint)
    : cables.filter(({ ends }) =>
        ends.some(({ endpoint }) => endpoint.type === 'MUFFE' && endpoint.id === farPoint),
      );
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
  { mapping }: MuffeChoices,
  tubes: TubeIndex,
): readonly PlanningTube[] {
  const taken = listTakenTubes(workspace);
  for (const [bundleId, choice] of Object.entries(mapping)) {
    taken.add(bundleId);
    const trunkTube = findTrunkTube(tubes, choice);
    if (trunkTube) taken.add(trunkTube.id);
  }
  return workspace.tubes.filter(({ id }) => !taken.has(id));
}

/** How many of a feeder's tubes lead on, saved or chosen. */
export function countConnected(
  feeder: PlanningCable,
  { assignments }: Pick<MuffeWorkspace, 'assignments'>,
  { mapping }: MuffeChoices,
  tubes: TubeIndex,
): { readonly done: number; readonly total: number } {
  const saved = new Set(assignments.map(({ targetTubeId }) => targetTubeId));
  const active = listActiveTubes(feeder, tubes);
  const isConnected = ({ id }: PlanningTube) =>
    saved.has(id) || Boolean(mapping[id]?.cable && mapping[id].group);
  return { done: active.filter(isConnected).length, total: active.length };
}

export function listPairs({ mapping }: MuffeChoices, tubes: TubeIndex): MuffeSaveInput['pairs'] {
  return Object.entries(mapping).flatMap(([targetTubeId, choice]) => {
    const source = findTrunkTube(tubes, choice);
    return source ? [{ sourceTubeId: source.id, targetTubeId }] : [];
  });
}
