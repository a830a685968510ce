import type { Change } from '../Change.ts';
import { found } from '../Refusal.ts';
import type { EvsRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { createEvs } from './createPop.ts';
import type { Placement } from './placeTubes.ts';

/** Returns the EVS positions of the placed tubes. Creates each EVS that doesn't exist yet. */
export function createPlaces(
  project: ProjectRecord,
  change: Change,
  popId: string,
  placements: readonly Placement[],
) {
  const units = new Map([...project.evs.values()].map((evs) => [evs.number, evs]));
  const addUnit = (number: number): EvsRecord => {
    const evs = createEvs(project, change, popId, { number, note: null });
    // A new EVS has no splices, so its occupancy is known.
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
