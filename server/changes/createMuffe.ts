/*
 * Adds a Muffe to a Schacht, with an open checklist and no recorded work, and logs it. It starts
 * without directions: these are pushed to its works when a cable is connected, so the Muffe must
 * be stored before its cables.
 */
import { MuffeChecklistCode } from '../../src/core/contracts/enumerations.ts';
import type { Change } from '../Change.ts';
import type { HouseDropRecord, MuffeRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { checkMuffeName } from './changeMuffe.ts';
import { createChecklist } from './createChecklist.ts';
import { logActivity } from './logActivity.ts';

/**
 * Without an explicit flag, the house drops decide: one or more make it a house distribution, an
 * empty list doesn't. A caller can pass true to create a house distribution whose drops are not
 * known yet.
 */
export function createMuffe(
  project: ProjectRecord,
  change: Change,
  schachtId: string,
  designation: string,
  houseDrops: readonly HouseDropRecord[] = [],
  isHouseDistribution = houseDrops.length > 0,
): MuffeRecord {
  // Runs before the record is stored, so the new Muffe can't clash with itself.
  checkMuffeName(project, schachtId, designation);
  const muffe: MuffeRecord = {
    id: change.newId(),
    createdAt: change.at,
    updatedAt: change.at,
    assigneeId: null,
    assignmentVersion: 0,
    schachtId,
    designation,
    version: 0,
    checklist: createChecklist(change, MuffeChecklistCode.options),
    installedCassettes: null,
    cassettesVersion: 0,
    connectionsConfirmed: false,
    confirmationVersion: 0,
    confirmedAt: null,
    confirmedById: null,
    works: [],
    formerWorks: [],
    isHouseDistribution,
    houseDrops,
  };
  project.muffen.set(muffe.id, muffe);
  logActivity(project, change, 'MUFFE_CREATED', 'Muffe', muffe.id, { designation });
  return muffe;
}
