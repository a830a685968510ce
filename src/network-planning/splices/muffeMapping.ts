import type { MuffeWorkspace, PlanningCable, PlanningTube } from '../../core/contracts/networkPlanning.ts';
import type { TubeIndex } from './indexWorkspace.ts';

/** The tube of a trunk cable that a feeder's tube is to be spliced to. */
export interface TrunkChoice {
  /** The id of the trunk cable. */
  readonly cable: string;
  /** The tube's number as text; empty while it isn't chosen. */
  readonly group: string;
  /** Ids of those of the two tubes that were in reserve when they were chosen: their reserve ends with the save. */
  readonly freed?: readonly string[];
}

/** What was chosen and isn't saved yet, by the id of the feeder's tube. */
export type MuffeMapping = Readonly<Record<string, TrunkChoice>>;

/** Ids of the tubes that the choices take out of the reserve. */
export function listFreed(mapping: MuffeMapping): ReadonlySet<string> {
  return new Set(Object.values(mapping).flatMap(({ freed = [] }) => freed));
}

/** The trunk's tube that was chosen, while there is one. */
export function findTrunkTube(tubes: TubeIndex, { cable, group }: TrunkChoice): PlanningTube | undefined {
  return group === '' ? undefined : tubes.find(cable, Number(group));
}

/** The tubes that can be spliced on to a feeder: those that its cabinet uses, or all on the way to another closure. */
export function listActiveTubes(feeder: PlanningCable, tubes: TubeIndex): readonly PlanningTube[] {
  const all = tubes.ofCable(feeder.id);
  if (!feeder.kvzId) return all;
  const active = new Set(feeder.kvzActiveGroups);
  return all.filter(({ number }) => active.has(number));
}

/** The trunk that the last pair took its tube from, else the only one there is; empty where one has to choose. */
export function findUsualTrunk(
  trunks: readonly PlanningCable[],
  { assignments }: Pick<MuffeWorkspace, 'assignments'>,
  mapping: MuffeMapping,
): string {
  const last = Object.values(mapping).at(-1)?.cable ?? assignments.at(-1)?.sourceTube.connectionId;
  const usual = trunks.find(({ id }) => id === last) ?? (trunks.length === 1 ? trunks[0] : undefined);
  return usual?.id ?? '';
}
