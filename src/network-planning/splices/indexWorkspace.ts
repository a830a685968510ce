import type { MuffeWorkspace, PlanningTube, PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import { groupBy } from '../../core/display/groupBy.ts';

export interface TubeIndex {
  readonly byId: ReadonlyMap<string, PlanningTube>;
  /** Returns the tubes of a cable in the order of the server's answer. */
  readonly ofCable: (cableId: string) => readonly PlanningTube[];
  readonly find: (cableId: string, number: number) => PlanningTube | undefined;
}

/** Call this once per answer: a trunk cable has hundreds of tubes, and every click looks them up. */
export function indexTubes({ tubes }: Pick<MuffeWorkspace | PopWorkspace, 'tubes'>): TubeIndex {
  const byId = new Map(tubes.map((tube) => [tube.id, tube]));
  const byCable = groupBy(tubes, ({ connectionId }) => connectionId);
  const byPlace = new Map(tubes.map((tube) => [`${tube.connectionId} ${tube.number}`, tube]));
  return {
    byId,
    ofCable: (cableId) => byCable.get(cableId) ?? [],
    find: (cableId, number) => byPlace.get(`${cableId} ${number}`),
  };
}
