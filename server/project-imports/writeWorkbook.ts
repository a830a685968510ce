import writeExcelFile, { type Cell } from 'write-excel-file/node';
import { type AnyColumn, type SheetName, sheetColumns, sheetNames } from '../records/sheets.ts';
import { helpWith } from './columnHelp.ts';
import { explainCells } from './explainCells.ts';
import type { Concept } from './samples/Concept.ts';
import type { IssueLanguage } from './writeIssue.ts';

/** An empty workbook that a planner can fill in without a manual. */
export function writeTemplate(language: IssueLanguage): Promise<Buffer> {
  return writeWorkbook({}, language);
}

export function writeWorkbook(concept: Partial<Concept>, language: IssueLanguage): Promise<Buffer> {
  const sheets = sheetNames.map((sheet) => {
    const columns: readonly AnyColumn[] = sheetColumns[sheet];
    const lines = concept[sheet]?.length ? concept[sheet] : [[]];
    return {
      sheet,
      data: [
        columns.map((column) => ({ value: column, ...headerStyle })),
        ...lines.map((line) => columns.map((column, at) => toCell(sheet, column, line[at] ?? ''))),
      ],
      columns: columns.map((column) => ({ width: helpWith(sheet, column).width ?? column.length + 4 })),
      stickyRowsCount: 1,
    };
  });
  const feature = {
    files: {
      transform: {
        'xl/worksheets/sheet{id}.xml': {
          insert: (_: unknown, at: SheetPlace) => explainCells(sheetAt(at), language),
          transform: (xml: string, _: unknown, at: SheetPlace) => formatEmptyCells(xml, sheetAt(at)),
        },
      },
    },
  };
  return writeExcelFile(sheets, { features: [feature] }).toBuffer();
}

interface SheetPlace {
  readonly sheetIndex: number;
}

function sheetAt({ sheetIndex }: SheetPlace): SheetName {
  return sheetNames[sheetIndex] ?? 'ProjectInfo';
}

const headerStyle = { fontWeight: 'bold', backgroundColor: '#dfe9e3' } as const;

/** Text stays as it is typed: otherwise "1-12" would become a date, and "0201" would lose its zero. */
function toCell(sheet: SheetName, column: AnyColumn, value: string | number): Cell {
  if (helpWith(sheet, column).isNumber) return value === '' ? null : { value: toNumber(value) };
  return { type: String, format: '@', ...(value !== '' && { value: String(value) }) };
}

/** A number that was read as text becomes one again; anything else stays as it was written. */
function toNumber(value: string | number): string | number {
  const text = String(value).replace(',', '.');
  return /^\d/.test(text) && String(Number(text)) === text ? Number(text) : value;
}

/** Cells that nobody has written yet take the format of their column: the text format of the first one below A1. */
function formatEmptyCells(xml: string, sheet: SheetName): string {
  const columns: readonly AnyColumn[] = sheetColumns[sheet];
  const [, textStyle] = /<c r="A2" s="(\d+)"/.exec(xml) ?? [];
  return xml.replace(/<col min="(\d+)"/g, (start, number) => {
    const column = columns[Number(number) - 1];
    const isText = column !== undefined && !helpWith(sheet, column).isNumber;
    return isText && textStyle ? `${start} style="${textStyle}"` : start;
  });
}
