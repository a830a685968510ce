import writeExcelFile, { type Cell } from 'write-excel-file/node';
import { type AnyColumn, type SheetName, sheetColumns, sheetNames } from '../records/sheets.ts';
import { helpWith } from './columnHelp.ts';
import { explainCells } from './explainCells.ts';
import type { Concept } from './samples/Concept.ts';
import { toMeasure } from './toMeasure.ts';
import type { IssueLanguage } from './writeIssue.ts';

/** Returns an empty workbook that a planner can fill in without a manual. */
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
        columns.map((column) => toHeader(sheet, column)),
        ...lines.map((line) => columns.map((column, at) => toCell(sheet, column, line[at] ?? ''))),
      ],
      columns: columns.map((column, at) => ({ width: widthOf(sheet, column, lines, at) })),
      stickyRowsCount: 1,
      stickyColumnsCount: 1,
    };
  });
  const feature = {
    files: {
      transform: {
        'xl/workbook.xml': { transform: repeatHeaders },
        'xl/worksheets/sheet{id}.xml': {
          insert: (_: unknown, at: SheetPlace) => explainCells(sheetAt(at), language) + printSettings,
          transform: (xml: string) => formatEmptyCells(fitToWidth(xml)),
        },
      },
    },
  };
  return writeExcelFile(sheets, { features: [feature], fontFamily: 'Arial', fontSize: 10 }).toBuffer();
}

interface SheetPlace {
  readonly sheetIndex: number;
}

function sheetAt({ sheetIndex }: SheetPlace): SheetName {
  return sheetNames[sheetIndex] ?? 'ProjectInfo';
}

const headerStyle = {
  fontWeight: 'bold',
  textColor: '#ffffff',
  backgroundColor: '#1f5c46',
  alignVertical: 'center',
  height: 24,
} as const;

function toHeader(sheet: SheetName, column: AnyColumn): Cell {
  const style = helpWith(sheet, column).isNumber ? ({ align: 'right', indent: 1 } as const) : {};
  return { type: String, value: column, ...headerStyle, ...style };
}

/** The space at the end separates numbers from the text in the next column. */
const numberStyle = { align: 'right', format: 'General_0' } as const;
const cellStyle = { alignVertical: 'top', borderStyle: 'thin', borderColor: '#c9d3ce' } as const;

/** Formats texts as such: otherwise a spreadsheet would turn "1-12" into a date, and "0201" into 201. */
function toCell(sheet: SheetName, column: AnyColumn, value: string | number): Cell {
  const { isNumber, isLong } = helpWith(sheet, column);
  const content = isNumber ? toNumber(value) : String(value);
  if (typeof content !== 'string') return { type: Number, value: content, ...cellStyle, ...numberStyle };
  const style = { format: '@', ...cellStyle, ...(isLong && { wrap: true }) };
  return { type: String, ...style, ...(content !== '' && { value: content }) };
}

/** Converts a number that was read as text back into a number. Anything ambiguous stays as it was written. */
function toNumber(value: string | number): string | number | undefined {
  if (value === '') return undefined;
  const text = String(value).replace(',', '.');
  const isClear =
    toMeasure(String(value)) !== null && String(Number(text)) === text.replace(/(\.\d{3})0$/, '$1');
  return isClear ? Number(text) : value;
}

/**
 * Returns the width in characters. Leaves space for the header, for each choice beside its arrow, and for existing
 * texts.
 */
function widthOf(sheet: SheetName, column: AnyColumn, lines: Concept[SheetName], at: number): number {
  const { width = 0, choices = [], isLong } = helpWith(sheet, column);
  const texts = isLong ? [] : lines.map((line) => String(line[at] ?? ''));
  const lengths = [...choices.map(String), ...texts].map(({ length }) => length + 4);
  return Math.min(60, Math.max(width, column.length * 1.1 + 3, ...lengths));
}

/** Gives empty cells the format of the first cell below the header of their column. */
function formatEmptyCells(xml: string): string {
  return xml.replace(/<col min="(\d+)"/g, (start, number) => {
    const letter = String.fromCharCode(64 + Number(number));
    const [, style] = new RegExp(`<c r="${letter}2" s="(\\d+)"`).exec(xml) ?? [];
    return style ? `${start} style="${style}"` : start;
  });
}

function fitToWidth(xml: string): string {
  return xml.replace('<sheetViews>', '<sheetPr><pageSetUpPr fitToPage="1"/></sheetPr><sheetViews>');
}

/** Prints on A4 in landscape, fitted to the width of one page, with the names of file and sheet in the footer. */
const printSettings =
  '<pageMargins left="0.4" right="0.4" top="0.5" bottom="0.6" header="0.3" footer="0.3"/>' +
  '<pageSetup paperSize="9" orientation="landscape" fitToWidth="1" fitToHeight="0"/>' +
  '<headerFooter><oddFooter>&amp;L&amp;F&amp;C&amp;A&amp;R&amp;P / &amp;N</oddFooter></headerFooter>' +
  '<ignoredErrors><ignoredError sqref="A2:Z5000" numberStoredAsText="1"/></ignoredErrors>';

/** Repeats the headers on each printed page. */
function repeatHeaders(xml: string): string {
  const titles = sheetNames.map(
    (sheet, at) => `<definedName name="_xlnm.Print_Titles" localSheetId="${at}">${sheet}!$1:$1</definedName>`,
  );
  return xml.replace(
    /<definedNames\s*(\/>|><\/definedNames>)/,
    () => `<definedNames>${titles.join('')}</definedNames>`,
  );
}
