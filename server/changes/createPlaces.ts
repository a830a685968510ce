import type { Change } from '../Change.ts';
import { found } from '../Refusal.ts';
import type { EvsRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { createEvs } from './createPop.ts';
import type { Placement } from './placeTubes.ts';

/** The positions where tubes were placed, after creating the EVS that are missing at the POP. */
export function createPlaces(
  project: ProjectRecord,
  change: Change,
  popId: string,
  placements: readonly Placement[],
) {
  const units = new Map([...project.evs.values()].map((evs) => [evs.number, evs]));
  const addUnit = (number: number): EvsRecord => {
    const evs = createEvs(project, change, popId, { number, note: null });
    // Nobody can have spliced anything onto it yet.
    evs.occupancyConfirmedAt = change.at;
    units.set(number, evs);
    return evs;
  };
  return placements.map(({ sourceTubeId, evsNumber, cassetteNumber, code }) => {
    const evs = units.get(evsNumber) ?? addUnit(evsNumber);
    const cassette = found(evs.cassettes.find(({ number }) => number === cassetteNumber));
    const position = found(cassette.positions.find((candidate) => candidate.code === code));
    return { sourceTubeId, evsId: evs.id, cassetteId: cassette.id, positionId: position.id };
  });
}
