import type { ImportSource } from '../../records/projectImports.ts';
import {
  type AnyColumn,
  eachSheet,
  type SheetName,
  type SheetRow,
  type Sheets,
  sheetColumns,
  sheetNames,
} from '../../records/sheets.ts';

/** Cells of a fibre concept by sheet, without the headers. The values of a row are in the order of the columns. */
export type Concept = Readonly<Record<SheetName, readonly (readonly (string | number)[])[]>>;

/** Returns the rows of a concept as they are read from a workbook. */
export function toSheets(concept: Concept): Sheets {
  return eachSheet((sheet) => toRows(concept[sheet]));
}

/** Returns an uploaded workbook that contains the concept. */
export function toWorkbook(
  concept: Concept,
  fileName = 'Lindenhof.xlsx',
): Extract<ImportSource, { kind: 'EXCEL' }> {
  return {
    kind: 'EXCEL',
    fileName,
    sha256: 'A'.repeat(64),
    byteCount: 48_000,
    sheets: toSheets(concept),
    sheetNames,
    unreadSheets: [],
    formulaCells: 0,
    missingSheets: [],
    missingColumns: [],
    unknownColumns: [],
    repeatedColumns: [],
  };
}

/**
 * Returns the concept with another value in one cell. Rows are numbered as in the workbook, where the first one
 * holds the headers.
 */
export function changeCell(
  concept: Concept,
  sheet: SheetName,
  row: number,
  column: AnyColumn,
  value: string | number,
): Concept {
  const columns: readonly AnyColumn[] = sheetColumns[sheet];
  const at = columns.indexOf(column);
  const lines = concept[sheet].map((line, index) =>
    index + 2 === row ? Object.assign([...line], { [at]: value }) : line,
  );
  return { ...concept, [sheet]: lines };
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
