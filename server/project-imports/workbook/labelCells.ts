import { columnAt, type SheetName, type SheetRow } from '../../records/sheets.ts';
import { keyOf } from '../recordKeys.ts';
import { referencedSheet } from './referencedSheet.ts';

export interface LabelledCell {
  readonly text: string;
  /** How people call what an id names; empty for everything else. */
  readonly label: string;
}

/** The filled cells of a row, with what the ids among them name. */
export function labelCells(
  sheet: SheetName,
  row: SheetRow,
  labels: ReadonlyMap<string, string>,
): LabelledCell[] {
  return Object.entries(row.cells).map(([letter, cell]) => {
    const text = cell.trim();
    const column = columnAt(sheet, letter);
    const target = column && referencedSheet(sheet, column, row);
    const label = (target && labels.get(keyOf(target, text))) ?? '';
    return { text, label: label === text ? '' : label };
  });
}

/** The labels by their texts. One that means different things in different cells gets none. */
export function labelTexts(cells: readonly LabelledCell[]): Record<string, string> {
  const labels = new Map<string, string>();
  for (const { text, label } of cells) labels.set(text, (labels.get(text) ?? label) === label ? label : '');
  return Object.fromEntries([...labels].filter(([, label]) => label !== ''));
}
