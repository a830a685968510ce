import { eachSheet, type SheetName, type SheetRow, type Sheets } from '../sheets.ts';

/** What a fibre concept's sheets hold below their headers, each row in the order of its columns. */
export type Concept = Readonly<Record<SheetName, readonly (readonly (string | number)[])[]>>;

/** The same as it is read from a workbook. */
export function toSheets(concept: Concept): Sheets {
  return eachSheet((sheet) => toRows(concept[sheet]));
}

function toRows(lines: Concept[SheetName]): SheetRow[] {
  return lines.map((line, index) => ({
    row: index + 2,
    cells: Object.fromEntries(
      line.flatMap((value, column) =>
        value === '' ? [] : [[String.fromCharCode(65 + column), String(value)]],
      ),
    ),
  }));
}
