import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { FieldValues } from '../../src/core/contracts/editing.ts';

/** Returns the fields that differ, with their old and new values. */
export function compareRecords(before: FieldValues, after: FieldValues) {
  const fields = Object.keys(before).filter(
    (field) =>
      field !== 'version' &&
      field !== 'updatedAt' &&
      canonicalJson(before[field]) !== canonicalJson(after[field]),
  );
  return { before: pickFields(before, fields), after: pickFields(after, fields) };
}

/** Returns the named fields. Those that the record lacks are omitted. */
export function pickFields(record: FieldValues, fields: readonly string[]): FieldValues {
  return Object.fromEntries(Object.entries(record).filter(([field]) => fields.includes(field)));
}
