import type { Change } from '../Change.ts';

/** Writes new values into a record. Returns the old and new values for the log. Undefined values change nothing. */
export function writeFields<Thing extends { updatedAt: string }>(
  record: Thing,
  change: Change,
  values: NoInfer<Partial<Thing>>,
) {
  const before: Partial<Thing> = {};
  const after: Partial<Thing> = {};
  for (const name in values) {
    if (values[name] === undefined) continue;
    before[name] = record[name];
    after[name] = values[name];
  }
  Object.assign(record, after);
  record.updatedAt = change.at;
  return { before, after };
}
