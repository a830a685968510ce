/*
 * Adds a KVz to a project after checking that its number is free, and logs the creation.
 * Assignment, cassettes, length and label have version counters of their own beside the general
 * one, and they start at zero.
 */
import { KvzChecklistCode } from '../../src/core/contracts/enumerations.ts';
import type { KvzInput } from '../../src/core/contracts/kvz.ts';
import type { Change } from '../Change.ts';
import type { KvzRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { checkNameFree } from './checkNameFree.ts';
import { createChecklist } from './createChecklist.ts';
import { logActivity } from './logActivity.ts';

export function createKvz(
  project: ProjectRecord,
  change: Change,
  input: KvzInput & { readonly plannedCassettes?: number; readonly note?: string | null },
): KvzRecord {
  // Compares with the numbers of the whole project. No present name is passed on, since a new KVz
  // has none that it could keep.
  const numbers = [...project.kvz.values()].map(({ number }) => number);
  checkNameFree(numbers, input.number);
  // The input is spread last and so replaces the defaults: a planned cassette count of 4 overrides
  // the 0, and leaving it out keeps the 0.
  const kvz: KvzRecord = {
    id: change.newId(),
    createdAt: change.at,
    updatedAt: change.at,
    assigneeId: null,
    assignmentVersion: 0,
    version: 0,
    note: null,
    plannedCassettes: 0,
    installedCassettes: 0,
    cassetteVersion: 0,
    cableLength: null,
    lengthVersion: 0,
    cableLabelInstalled: false,
    labelVersion: 0,
    checklist: createChecklist(change, KvzChecklistCode.options),
    ...input,
  };
  project.kvz.set(kvz.id, kvz);
  logActivity(project, change, 'KVZ_CREATED', 'Kvz', kvz.id, { number: kvz.number, address: kvz.address });
  return kvz;
}
