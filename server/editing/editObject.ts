/*
 * Metadata edits are applied at once and leave a single log entry. editObject checks the version
 * and the field names before it writes, then reads the object again to learn what changed.
 * withoutEntries also serves technical corrections that apply immediately.
 */
import type { ObjectEditInput } from '../../src/core/contracts/editing.ts';
import type { Change } from '../Change.ts';
import { keepSourceValues } from '../changes/keepSourceValues.ts';
import { logActivity } from '../changes/logActivity.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { RecordRef } from '../views/objectReference.ts';
import { compareRecords, pickFields } from './compareRecords.ts';
import { openObject } from './openObject.ts';

/** Writes fields whose changes take effect immediately. */
export function editObject(
  project: ProjectRecord,
  thing: RecordRef,
  change: Change,
  { version, changes, sourceCorrection, reason }: ObjectEditInput,
): void {
  const { read, metadata } = found(openObject(project, thing));
  const before = read();
  nextVersion(before.version, version);
  // One field outside the kind's metadata refuses the whole request, before anything is written.
  if (Object.keys(changes).some((field) => !metadata.fields.includes(field))) {
    throw new Refusal(400, 'VALIDATION_ERROR');
  }
  const input = { ...pickFields(before, metadata.fields), ...changes, version };
  withoutEntries(project, () => metadata.write(change, input));
  // The second read() returns the stored values, so a field that was set to its old value doesn't
  // appear in the difference.
  const difference = compareRecords(before, read());
  if (sourceCorrection) keepSourceValues(project, thing.objectId, difference.before);
  logActivity(project, change, 'MANUAL_METADATA_UPDATED', thing.kind, thing.objectId, {
    reason,
    ...(sourceCorrection && { sourceCorrection }),
    ...difference,
  });
}

/** Discards the log entries of single steps: a correction is logged once, at its object and with its reason. */
export function withoutEntries(project: ProjectRecord, write: () => void): void {
  const count = project.activity.length;
  write();
  // Cuts the log at its end: with 7 entries before and 2 added by the write, it returns to 7. The
  // write may therefore only append entries.
  project.activity.length = count;
}
