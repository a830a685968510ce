import type { MuffeWorkspace } from '../../core/contracts/networkPlanning.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import { findTrunkTube, type MuffeMapping, type TrunkChoice } from './muffeMapping.ts';

/** Text key of the reason why a selected pair can't be saved. `rowTaken` names the trunk cable and its tube. */
export type PairFault =
  | 'planningFlow.rowTaken'
  | 'planningFlow.errors.KVZ_GROUP_RESERVED'
  | 'planningFlow.errors.TUBE_ALREADY_ALLOCATED'
  | 'planningFlow.errors.INVALID_TUBE_MAPPING';

export interface PairContext {
  readonly workspace: Pick<MuffeWorkspace, 'cables' | 'assignments'>;
  readonly tubes: TubeIndex;
  /** Ids of the tubes in reserve, both saved and unsaved. */
  readonly reserved: ReadonlySet<string>;
}

/** Returns the selected pairs of all feeders that can't be saved, by the id of the feeder's tube. */
export function findFaultyPairs(
  mapping: MuffeMapping,
  { workspace: { cables, assignments }, tubes, reserved }: PairContext,
): ReadonlyMap<string, PairFault> {
  const taken = new Set(reserved);
  for (const { sourceTubeId, targetTubeId } of assignments) taken.add(sourceTubeId).add(targetTubeId);
  const cablesById = new Map(cables.map((cable) => [cable.id, cable]));

  const findFault = (feederTubeId: string, choice: TrunkChoice): PairFault | undefined => {
    const feederTube = tubes.byId.get(feederTubeId);
    const feeder = cablesById.get(feederTube?.connectionId ?? '');
    const trunkTube = findTrunkTube(tubes, choice);
    if (!feederTube || !feeder || trunkTube?.rezizCount !== feederTube.rezizCount) {
      return 'planningFlow.errors.INVALID_TUBE_MAPPING';
    }
    if (taken.has(trunkTube.id)) return 'planningFlow.rowTaken';
    if (taken.has(feederTubeId)) return 'planningFlow.errors.TUBE_ALREADY_ALLOCATED';
    if (feeder.kvzId && !feeder.kvzActiveGroups.includes(feederTube.number)) {
      return 'planningFlow.errors.KVZ_GROUP_RESERVED';
    }
    // Any later pair with the same trunk tube is faulty.
    taken.add(trunkTube.id);
    return undefined;
  };

  const faults = new Map<string, PairFault>();
  for (const [feederTubeId, choice] of Object.entries(mapping)) {
    const fault = findFault(feederTubeId, choice);
    if (fault) faults.set(feederTubeId, fault);
  }
  return faults;
}
