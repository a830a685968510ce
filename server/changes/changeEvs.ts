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
  const others = [...project.evs.values()].filter((other) => other !== evs);
  if (others.some(({ number }) => number === fields.number)) throw new Refusal(409, 'EVS_NUMBER_EXISTS');
  Object.assign(evs, fields, { version: next });
}
