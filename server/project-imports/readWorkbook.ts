import { strFromU8, strToU8, type Unzipped, unzipSync, zipSync } from 'fflate';
import readExcelFile from 'read-excel-file/node';
import { toOneLine } from '../../src/core/contracts/toOneLine.ts';
import { Refusal } from '../Refusal.ts';
import type { WorkbookContents } from '../records/projectImports.ts';
import {
  type AnyColumn,
  type CellPlace,
  eachSheet,
  type SheetName,
  type SheetRow,
  sheetColumns,
  sheetNames,
} from '../records/sheets.ts';

/** All others name, number or choose something. */
const longTexts: readonly AnyColumn[] = ['Description', 'Note'];

const MOST_BYTES = 200 * 1024 * 1024;

/** The cells of an uploaded workbook. Whatever isn't the service's own template, filled in, is refused by name. */
export async function readWorkbook(bytes: Buffer): Promise<WorkbookContents> {
  checkContents(bytes);
  const files = orRefuse(() => unzipSync(bytes, { filter: ({ name }) => /\.(xml|rels)$/.test(name) }));
  const formulas = prepareFormulas(files);
  const tables = await readTables(files);
  return {
    sheets: eachSheet((name) => readRows(name, tables.get(name))),
    sheetNames: [...tables.keys()],
    ...formulas,
    missingSheets: [],
    missingColumns: [],
  };
}

/** Looks into the archive's list only; nothing is unpacked yet. */
function checkContents(bytes: Buffer): void {
  const names: string[] = [];
  let total = 0;
  const filter = ({ name, originalSize }: { readonly name: string; readonly originalSize: number }) => {
    names.push(name);
    total += originalSize;
    return false;
  };
  orRefuse(() => unzipSync(bytes, { filter }));
  if (total > MOST_BYTES) throw new Refusal(422, 'ZIP_BOMB_DETECTED');
  if (names.some((name) => /vbaProject|macrosheets\//i.test(name)))
    throw new Refusal(422, 'MACROS_FORBIDDEN');
}

/** The reader would give up on a formula without a result, and pass over cells that show an error. */
function prepareFormulas(files: Unzipped): Pick<WorkbookContents, 'formulaCells' | 'emptyFormulas'> {
  let formulaCells = 0;
  const emptyFormulas: CellPlace[] = [];
  for (const [name, content] of Object.entries(files)) {
    if (!name.startsWith('xl/worksheets/') || !name.endsWith('.xml')) continue;
    const prepared = strFromU8(content).replace(/<c\s[^>]*[^/]>.*?<\/c>/gs, (found) => {
      const cell = found.replace(' t="e"', ' t="str"');
      if (!/<f[\s/>]/.test(cell)) return cell;
      formulaCells += 1;
      if (/<v(\s[^>]*)?>[^<]/.test(cell)) return cell;
      // An empty result is one, too.
      if (!/<v[\s/>]/.test(cell)) {
        const [, column = '', row] = / r="([A-Z]+)(\d+)"/.exec(cell) ?? [];
        const sheet = sheetNames[Number(/\d+/.exec(name)?.[0]) - 1];
        if (sheet) emptyFormulas.push({ sheet, row: Number(row), column });
      }
      return '';
    });
    files[name] = strToU8(prepared);
  }
  return { formulaCells, emptyFormulas };
}

type Table = readonly (readonly unknown[])[];

async function readTables(files: Unzipped): Promise<ReadonlyMap<string, Table>> {
  try {
    const sheets = await readExcelFile(Buffer.from(zipSync(files, { level: 0 })));
    return new Map(sheets.map(({ sheet, data }) => [sheet.trim(), data]));
  } catch {
    throw notTheTemplate();
  }
}

function readRows(sheet: SheetName, table: Table = []): SheetRow[] {
  const [headers = [], ...lines] = table;
  const columns = sheetColumns[sheet];
  if (!columns.every((column, at) => toText(headers[at]) === column)) throw notTheTemplate();
  return lines.flatMap((line, index) => {
    const texts = columns.map((column, at) => {
      const text = toText(line[at]);
      return longTexts.includes(column) ? text : toOneLine(text);
    });
    const cells = texts.flatMap((text, at) => (text === '' ? [] : [[String.fromCharCode(65 + at), text]]));
    return cells.length === 0 ? [] : [{ row: index + 2, cells: Object.fromEntries(cells) }];
  });
}

/** What the user sees in the cell. */
function toText(value: unknown): string {
  if (value === null || value === undefined) return '';
  // Excel shows fifteen digits at most: 0.3 where 0.30000000000000004 is stored.
  if (typeof value === 'number') return String(Number(value.toPrecision(15)));
  if (value instanceof Date)
    return value.toLocaleDateString('de-DE', { timeZone: 'UTC', dateStyle: 'medium' });
  return String(value).trim();
}

function orRefuse<Result>(read: () => Result): Result {
  try {
    return read();
  } catch {
    throw notTheTemplate();
  }
}

function notTheTemplate(): Refusal {
  return new Refusal(422, 'INVALID_EXCEL_FORMAT');
}
