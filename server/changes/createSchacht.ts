import type { SchachtInput } from '../../src/core/contracts/schacht.ts';
import type { Change } from '../Change.ts';
import { Refusal } from '../Refusal.ts';
import type { SchachtRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';

/** A manhole nobody has numbered gets a number of its own, which no screen shows. */
export function createSchacht(
  project: ProjectRecord,
  change: Change,
  { number, ...input }: Omit<SchachtInput, 'number'> & { readonly number?: string },
): SchachtRecord {
  if ([...project.schachts.values()].some((schacht) => schacht.number === number)) {
    throw new Refusal(409, 'CONFLICT');
  }
  const schacht: SchachtRecord = {
    id: change.newId(),
    createdAt: change.at,
    updatedAt: change.at,
    version: 0,
    number: number ?? `INTERNAL-${change.newId()}`,
    ...input,
  };
  project.schachts.set(schacht.id, schacht);
  const changes = { number: schacht.number, address: schacht.address };
  logActivity(project, change, 'SCHACHT_CREATED', 'Schacht', schacht.id, changes);
  return schacht;
}
