import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { FieldValues } from '../../src/core/contracts/editing.ts';

/** The fields that differ, as they were and as they are. */
export function compareRecords(before: FieldValues, after: FieldValues) {
  const fields = Object.keys(before).filter(
    (field) =>
      field !== 'version' &&
      field !== 'updatedAt' &&
      canonicalJson(before[field]) !== canonicalJson(after[field]),
  );
  return { before: pickFields(before, fields), after: pickFields(after, fields) };
}

/** A field that the record lacks is left out. */
export function pickFields(record: FieldValues, fields: readonly string[]): FieldValues {
  return Object.fromEntries(Object.entries(record).filter(([field]) => fields.includes(field)));
}
