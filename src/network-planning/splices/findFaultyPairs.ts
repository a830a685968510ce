import type { MuffeWorkspace } from '../../core/contracts/networkPlanning.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import { findTrunkTube, type MuffeMapping, type TrunkChoice } from './muffeMapping.ts';

/** Why a chosen pair can't be saved: the text that says so. "rowTaken" names the trunk's cable and tube. */
export type PairFault =
  | 'planningFlow.rowTaken'
  | 'planningFlow.errors.KVZ_GROUP_RESERVED'
  | 'planningFlow.errors.TUBE_ALREADY_ALLOCATED'
  | 'planningFlow.errors.INVALID_TUBE_MAPPING';

export interface PairSurroundings {
  readonly workspace: Pick<MuffeWorkspace, 'cables' | 'assignments'>;
  readonly tubes: TubeIndex;
  /** Ids of the tubes in reserve, in the plan and in what isn't saved yet. */
  readonly reserved: ReadonlySet<string>;
}

/** Which chosen pairs can't be saved, of whatever feeder, by the id of the feeder's tube. */
export function findFaultyPairs(
  mapping: MuffeMapping,
  { workspace: { cables, assignments }, tubes, reserved }: PairSurroundings,
): ReadonlyMap<string, PairFault> {
  const taken = new Set(reserved);
  for (const { sourceTubeId, targetTubeId } of assignments) taken.add(sourceTubeId).add(targetTubeId);
  const cablesById = new Map(cables.map((cable) => [cable.id, cable]));

  const findFault = (bundleId: string, choice: TrunkChoice): PairFault | undefined => {
    const bundle = tubes.byId.get(bundleId);
    const feeder = cablesById.get(bundle?.connectionId ?? '');
    const trunkTube = findTrunkTube(tubes, choice);
    if (!bundle || !feeder || trunkTube?.rezizCount !== bundle.rezizCount) {
      return 'planningFlow.errors.INVALID_TUBE_MAPPING';
    }
    if (taken.has(trunkTube.id)) return 'planningFlow.rowTaken';
    if (taken.has(bundleId)) return 'planningFlow.errors.TUBE_ALREADY_ALLOCATED';
    if (feeder.kvzId && !feeder.kvzActiveGroups.includes(bundle.number)) {
      return 'planningFlow.errors.KVZ_GROUP_RESERVED';
    }
    // The next pair that wants it comes too late.
    taken.add(trunkTube.id);
    return undefined;
  };

  const faults = new Map<string, PairFault>();
  for (const [bundleId, choice] of Object.entries(mapping)) {
    const fault = findFault(bundleId, choice);
    if (fault) faults.set(bundleId, fault);
  }
  return faults;
}
