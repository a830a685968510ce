import type { SchachtUpdateInput } from '../../src/core/contracts/schacht.ts';
import type { Change } from '../Change.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { SchachtRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { writeFields } from './writeFields.ts';

export function changeSchacht(
  project: ProjectRecord,
  schacht: SchachtRecord,
  change: Change,
  { version, ...fields }: SchachtUpdateInput,
): void {
  const next = nextVersion(schacht.version, version);
  const others = [...project.schachts.values()].filter((other) => other !== schacht);
  if (others.some(({ number }) => number === fields.number)) throw new Refusal(409, 'CONFLICT');
  schacht.version = next;
  writeFields(schacht, change, fields);
}
