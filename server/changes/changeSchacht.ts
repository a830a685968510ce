/*
 * Changes the fields of a Schacht, provided that its number is still free in the project.
 */
import type { SchachtUpdateInput } from '../../src/core/contracts/schacht.ts';
import type { Change } from '../Change.ts';
import { nextVersion } from '../Refusal.ts';
import type { SchachtRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { checkNameFree } from './checkNameFree.ts';
import { writeFields } from './writeFields.ts';

export function changeSchacht(
  project: ProjectRecord,
  schacht: SchachtRecord,
  change: Change,
  { version, ...fields }: SchachtUpdateInput,
): void {
  const next = nextVersion(schacht.version, version);
  const numbers = [...project.schachts.values()].map(({ number }) => number);
  // Passing the Schacht's current number lets it be saved without a new one, although the list
  // contains it. The version is assigned only after this check.
  checkNameFree(numbers, fields.number, schacht.number);
  schacht.version = next;
  writeFields(schacht, change, fields);
}
