import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { FieldValues, ObjectEditInput } from '../../src/core/contracts/editing.ts';
import type { Change } from '../Change.ts';
import { logActivity } from '../changes/logActivity.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { EditedRecord } from './EditKind.ts';
import { type ObjectName, openObject } from './openObject.ts';

/** Writes what can be changed at once. */
export function editObject(
  project: ProjectRecord,
  name: ObjectName,
  change: Change,
  { version, changes, sourceCorrection, reason }: ObjectEditInput,
): void {
  const { read, metadata } = openObject(project, name);
  const before = read();
  nextVersion(before.version, version);
  if (metadata === undefined || Object.keys(changes).some((field) => !metadata.fields.includes(field))) {
    throw new Refusal(400, 'VALIDATION_ERROR');
  }
  const input = { ...pickFields(before, metadata.fields), ...changes, version };
  withoutEntries(project, () => metadata.write(change, input));
  const difference = compareRecords(before, read());
  if (sourceCorrection) keepSourceValues(project, name.id, difference.before);
  logActivity(project, change, 'MANUAL_METADATA_UPDATED', name.kind, name.id, { reason, ...difference });
}

/** A correction is told once, at its object and with its reason, and not by each step that it takes. */
export function withoutEntries<Result>(project: ProjectRecord, write: () => Result): Result {
  const count = project.activity.length;
  const result = write();
  project.activity.length = count;
  return result;
}

/** What the documents said is known by the first correction; a later one changes what somebody wrote. */
export function keepSourceValues(project: ProjectRecord, objectId: string, before: FieldValues): void {
  const original = { ...before, ...project.sourceCorrections.get(objectId)?.original };
  if (Object.keys(original).length > 0) project.sourceCorrections.set(objectId, { original });
}

/** The fields that differ. */
export function compareRecords(before: EditedRecord, after: EditedRecord) {
  const fields = Object.keys(before).filter(
    (field) =>
      field !== 'version' &&
      field !== 'updatedAt' &&
      canonicalJson(before[field]) !== canonicalJson(after[field]),
  );
  return { before: pickFields(before, fields), after: pickFields(after, fields) };
}

export function pickFields(record: FieldValues, fields: readonly string[]): FieldValues {
  return Object.fromEntries(fields.map((field) => [field, record[field]]));
}
