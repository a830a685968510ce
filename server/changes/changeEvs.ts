import type { EvsUpdateInput } from '../../src/core/contracts/pops.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { EvsRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';

export function changeEvs(
  project: ProjectRecord,
  evs: EvsRecord,
  { version, ...fields }: EvsUpdateInput,
): void {
  const next = nextVersion(evs.version, version);
  checkEvsNumber(project, fields.number, evs);
  Object.assign(evs, fields, { version: next });
}

/** Numbers are unique in the project. */
export function checkEvsNumber(project: ProjectRecord, number: number, owner?: EvsRecord): void {
  if ([...project.evs.values()].some((evs) => evs !== owner && evs.number === number)) {
    throw new Refusal(409, 'EVS_NUMBER_EXISTS');
  }
}
