import type { LabelledRow } from './useSourceRows.ts';

/** Formats the value of a cell. An id is followed by the name of its object. */
export function describeValue(value: string | undefined, { referenceLabels }: LabelledRow): string {
  if (!value) return '—';
  const label = referenceLabels[value.trim()];
  return label ? `${value} (${label})` : value;
}
