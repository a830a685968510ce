import { columnAt, type SheetName, type SheetRow } from '../../records/sheets.ts';
import { keyOf } from '../recordKeys.ts';
import { referencedSheet } from './referencedSheet.ts';

export interface LabelledCell {
  readonly text: string;
  /** Name of the object to which an id refers, or an empty string. */
  readonly label: string;
}

/** Returns the filled cells of a row, with the names of the objects to which ids refer. */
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

/** Returns the labels by their texts. A text with different meanings in different cells gets none. */
export function labelTexts(cells: readonly LabelledCell[]): Record<string, string> {
  const labels = new Map<string, string>();
  for (const { text, label } of cells) labels.set(text, (labels.get(text) ?? label) === label ? label : '');
  return Object.fromEntries([...labels].filter(([, label]) => label !== ''));
}
