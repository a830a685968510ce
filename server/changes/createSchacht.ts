/*
 * Adds a Schacht to a project and logs it. A given number must be free within the project, while a
 * missing one is replaced by a generated number.
 */
import type { SchachtInput } from '../../src/core/contracts/schacht.ts';
import type { Change } from '../Change.ts';
import type { SchachtRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { checkNameFree } from './checkNameFree.ts';
import { logActivity } from './logActivity.ts';

/** A Schacht without a number gets an internal one, which no screen shows. */
export function createSchacht(
  project: ProjectRecord,
  change: Change,
  { number, ...input }: Omit<SchachtInput, 'number'> & { readonly number?: string },
): SchachtRecord {
  const numbers = [...project.schachts.values()].map((schacht) => schacht.number);
  // A generated number skips the check, since it contains a fresh id.
  if (number !== undefined) checkNameFree(numbers, number);
  // The number was taken out of the input beforehand, so the spread can't overwrite the generated
  // one with undefined.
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
