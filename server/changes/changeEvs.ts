import type { OccupancyInput } from '../../src/core/contracts/planning.ts';
import type { EvsUpdateInput } from '../../src/core/contracts/pops.ts';
import type { Change } from '../Change.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { EvsRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';

export function changeEvs(
  project: ProjectRecord,
  evs: EvsRecord,
  { version, ...fields }: EvsUpdateInput,
): void {
  const next = nextVersion(evs.version, version);
  checkEvsNumber(project, fields.number, evs);
  Object.assign(evs, fields, { version: next });
}

/** Records that somebody has checked which positions are taken. Before that, none of them counts as free. */
export function confirmOccupancy(
  project: ProjectRecord,
  evs: EvsRecord,
  change: Change,
  { version, reason }: OccupancyInput,
): void {
  evs.version = nextVersion(evs.version, version);
  evs.occupancyConfirmedAt = change.at;
  logActivity(project, change, 'MANUAL_METADATA_UPDATED', 'Evs', evs.id, { reason });
}

/** Refuses a number that another EVS of the project has. */
export function checkEvsNumber(project: ProjectRecord, number: number, owner?: EvsRecord): void {
  if ([...project.evs.values()].some((evs) => evs !== owner && evs.number === number)) {
    throw new Refusal(409, 'EVS_NUMBER_EXISTS');
  }
}
