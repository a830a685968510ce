import type { Change } from '../Change.ts';

/** Writes new values into a record and returns what the history shows of it. */
export function writeFields<Thing extends { updatedAt: string }>(
  record: Thing,
  change: Change,
  values: NoInfer<Partial<Thing>>,
) {
  const before: Partial<Thing> = {};
  for (const name in values) before[name] = record[name];
  Object.assign(record, values);
  record.updatedAt = change.at;
  return { before, after: values };
}
