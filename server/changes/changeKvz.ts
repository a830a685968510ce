/*
 * Changes a KVz in separate parts: its place, checklist, cassette counts, cable length and label.
 * The place, counts, length and label each have their own version on the record, and each
 * checklist item has one too, so people who edit different parts at the same time don't block each
 * other. Each function checks the version, writes the fields through writeFields and logs the
 * result under the KVz.
 */
import type { KvzChecklistCode } from '../../src/core/contracts/enumerations.ts';
import type {
  ChecklistItemInput,
  KvzCableLengthInput,
  KvzCassettesInput,
  KvzLabelInput,
  KvzUpdateInput,
} from '../../src/core/contracts/kvz.ts';
import type { Change } from '../Change.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import { cablesAt } from '../records/cablesAt.ts';
import type { KvzRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { checkNameFree } from './checkNameFree.ts';
import { logActivity } from './logActivity.ts';
import { tickItem } from './tickItem.ts';
import { writeFields } from './writeFields.ts';

/** Changes number, address and coordinates. */
export function changeKvzPlace(
  project: ProjectRecord,
  kvz: KvzRecord,
  change: Change,
  { version, ...place }: KvzUpdateInput,
): void {
  const nextPlace = nextVersion(kvz.version, version);
  // The list still contains this KVz's own number. It is therefore passed as the third argument
  // too, so that an unchanged number can be told apart from a duplicate.
  const numbers = [...project.kvz.values()].map(({ number }) => number);
  checkNameFree(numbers, place.number, kvz.number);
  kvz.version = nextPlace;
  logActivity(project, change, 'KVZ_UPDATED', 'Kvz', kvz.id, writeFields(kvz, change, place));
}

export function tickKvzItem(
  project: ProjectRecord,
  kvz: KvzRecord,
  change: Change,
  code: KvzChecklistCode,
  input: ChecklistItemInput,
): void {
  // This item follows from the counts in countKvzCassettes. Ticking it by hand could contradict
  // them.
  if (code === 'CASSETTES') throw new Refusal(400, 'CASSETTES_USE_COUNTS');
  tickItem(findItem(kvz, code), change, input);
  // tickItem gets only the item, so the time of the KVz itself has to be set here.
  kvz.updatedAt = change.at;
  const changes = { code, after: { completed: input.completed } };
  logActivity(project, change, 'CHECKLIST_UPDATED', 'Kvz', kvz.id, changes);
}

/** The checklist item CASSETTES is completed when both counts are equal. */
export function countKvzCassettes(
  project: ProjectRecord,
  kvz: KvzRecord,
  change: Change,
  { version, ...counts }: KvzCassettesInput,
): void {
  kvz.cassetteVersion = nextVersion(kvz.cassetteVersion, version);
  const changes = writeFields(kvz, change, counts);
  const item = findItem(kvz, 'CASSETTES');
  // Compared after writeFields, so that the new counts decide. With 4 planned cassettes, going
  // from 3 to 4 installed completes the item, and going back to 3 opens it again.
  const completed = kvz.installedCassettes === kvz.plannedCassettes;
  // The item is touched only if its state flips. The user sent the version of the counts, not that
  // of the item, so the item's current version is passed.
  if (item.completed !== completed) tickItem(item, change, { completed, version: item.version });
  logActivity(project, change, 'CASSETTES_UPDATED', 'Kvz', kvz.id, changes);
}

/** Only for a KVz without cable records. Otherwise the length is calculated from the cables' markers. */
export function setKvzLength(
  project: ProjectRecord,
  kvz: KvzRecord,
  change: Change,
  { version, ...length }: KvzCableLengthInput,
): void {
  // As soon as one cable ends here, a typed length would compete with the calculated one.
  if (cablesAt(project, kvz.id).length > 0) throw new Refusal(409, 'MARKERS_REQUIRED');
  kvz.lengthVersion = nextVersion(kvz.lengthVersion, version);
  logActivity(project, change, 'LENGTH_UPDATED', 'Kvz', kvz.id, writeFields(kvz, change, length));
}

export function setKvzLabel(
  project: ProjectRecord,
  kvz: KvzRecord,
  change: Change,
  { version, ...label }: KvzLabelInput,
): void {
  kvz.labelVersion = nextVersion(kvz.labelVersion, version);
  logActivity(project, change, 'LABEL_UPDATED', 'Kvz', kvz.id, writeFields(kvz, change, label));
}

function findItem(kvz: KvzRecord, code: KvzChecklistCode) {
  return found(kvz.checklist.find((item) => item.code === code));
}
