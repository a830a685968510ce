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

/** What a fibre concept's sheets hold below their headers, each row in the order of its columns. */
export type Concept = Readonly<Record<SheetName, readonly (readonly (string | number)[])[]>>;

/** The same as it is read from a workbook. */
export function toSheets(concept: Concept): Sheets {
  return eachSheet((sheet) => toRows(concept[sheet]));
}

/** An uploaded workbook that holds it. */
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

/** The same with another value in one cell. Rows count as in the workbook, where the first holds the headers. */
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
