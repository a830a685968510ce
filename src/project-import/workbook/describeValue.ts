import type { ExcelRowPage } from '../../core/contracts/importWorkbook.ts';

/** A cell as people read it: an id with what it names. */
export function describeValue(
  value: string | undefined,
  { referenceLabels }: Pick<ExcelRowPage, 'referenceLabels'>,
): string {
  if (!value) return '—';
  const label = referenceLabels[value.trim()];
  return label ? `${value} (${label})` : value;
}
