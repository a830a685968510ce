/*
 * Creates POPs and the EVS units inside them, and logs both. createPop checks the designation
 * against the project's other POPs, and createEvs leaves the check of its number to
 * checkEvsNumber. An EVS is stored in the project's own map and tied to its POP only by the id.
 */
import type { PopInput } from '../../src/core/contracts/pops.ts';
import type { Change } from '../Change.ts';
import type { EvsRecord, PopRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { checkEvsNumber } from './changeEvs.ts';
import { checkNameFree } from './checkNameFree.ts';
import { logActivity } from './logActivity.ts';

export function createPop(
  project: ProjectRecord,
  change: Change,
  input: PopInput & Partial<Pick<PopRecord, 'physicalType' | 'latitude' | 'longitude'>>,
): PopRecord {
  const designations = [...project.pops.values()].map(({ designation }) => designation);
  checkNameFree(designations, input.designation);
  // The input comes last, so a given physical type or position replaces the default, and an
  // omitted one leaves 'POP' or null.
  const pop: PopRecord = {
    id: change.newId(),
    createdAt: change.at,
    updatedAt: change.at,
    assigneeId: null,
    assignmentVersion: 0,
    physicalType: 'POP',
    latitude: null,
    longitude: null,
    version: 0,
    installationCompleted: false,
    installationVersion: 0,
    ...input,
  };
  project.pops.set(pop.id, pop);
  logActivity(project, change, 'POP_CREATED', 'Pop', pop.id, { designation: pop.designation });
  return pop;
}

/** Creates an EVS with three cassettes of two positions each. */
export function createEvs(
  project: ProjectRecord,
  change: Change,
  popId: string,
  input: { readonly number: number; readonly note: string | null },
): EvsRecord {
  // Only the number is checked. The POP id is stored as given, so the caller must pass one that
  // exists.
  checkEvsNumber(project, input.number);
  // createPlaces finds a cassette by its number and a position by its code, so it depends on the
  // numbers 1 to 3 and the codes A and B. The occupancy starts as unconfirmed, and createPlaces
  // confirms it for the units that it adds.
  const evs: EvsRecord = {
    id: change.newId(),
    popId,
    ...input,
    version: 0,
    occupancyConfirmedAt: null,
    cassettes: [1, 2, 3].map((number) => ({
      id: change.newId(),
      number,
      positions: [
        { id: change.newId(), code: 'A' },
        { id: change.newId(), code: 'B' },
      ],
    })),
  };
  project.evs.set(evs.id, evs);
  // Logged under the POP's id, with the EVS identified by its number.
  logActivity(project, change, 'EVS_CREATED', 'Pop', popId, { evsNumber: evs.number });
  return evs;
}
