import type { MuffeWorkspace, PlanningCable, PlanningTube } from '../../core/contracts/networkPlanning.ts';
import type { TubeIndex } from './indexWorkspace.ts';

/** The trunk tube that a feeder's tube will be spliced to. Trunk cables arrive at the closure, feeders leave it. */
export interface TrunkChoice {
  /** Id of the trunk cable. */
  readonly cable: string;
  /** Number of the tube, as text. Empty until selected. */
  readonly group: string;
  /** Which of the two tubes were in reserve when selected, by id. The save releases their reserves. */
  readonly freed?: readonly string[];
}

/** The selected but unsaved splices, by the id of the feeder's tube. */
export type MuffeMapping = Readonly<Record<string, TrunkChoice>>;

/** Returns the ids of the tubes that the selected splices take out of the reserve. */
export function listFreed(mapping: MuffeMapping): ReadonlySet<string> {
  return new Set(Object.values(mapping).flatMap(({ freed = [] }) => freed));
}

/** Returns the selected tube of the trunk cable, or undefined if none is selected or the tube no longer exists. */
export function findTrunkTube(tubes: TubeIndex, { cable, group }: TrunkChoice): PlanningTube | undefined {
  return group === '' ? undefined : tubes.find(cable, Number(group));
}

/** Returns the feeder's tubes that can be spliced: those that its cabinet uses, or all if it leads to none. */
export function listActiveTubes(feeder: PlanningCable, tubes: TubeIndex): readonly PlanningTube[] {
  const all = tubes.ofCable(feeder.id);
  if (!feeder.kvzId) return all;
  const active = new Set(feeder.kvzActiveGroups);
  return all.filter(({ number }) => active.has(number));
}

/** Returns the id of the trunk cable in the last pair, or of the only one. Empty if the user has to select it. */
export function findUsualTrunk(
  trunks: readonly PlanningCable[],
  { assignments }: Pick<MuffeWorkspace, 'assignments'>,
  mapping: MuffeMapping,
): string {
  const last = Object.values(mapping).at(-1)?.cable ?? assignments.at(-1)?.sourceTube.connectionId;
  const usual = trunks.find(({ id }) => id === last) ?? (trunks.length === 1 ? trunks[0] : undefined);
  return usual?.id ?? '';
}
