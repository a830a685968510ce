import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import type { ExcelRowPage } from '../../../src/core/contracts/importWorkbook.ts';
import { MICRODUCT_COLORS_DE } from '../../../src/project-import/shared/microductColors.ts';
import { columnAt, type SheetName, type SheetRow, type Sheets } from '../../records/sheets.ts';
import { helpWith } from '../columnHelp.ts';
import { letterIn, placesOf } from '../findings.ts';
import { FIBERS_PER_TUBE } from '../readCables.ts';
import { findMeant, type Vocabulary } from './findMeant.ts';
import { listNamedIds } from './listNamedIds.ts';
import { referencedSheet } from './referencedSheet.ts';

/** The values that the issues of these rows call for, where exactly one is right. */
export function suggestValues(
  issues: readonly ImportIssue[],
  sheets: Sheets,
  sheet: SheetName,
  rows: readonly SheetRow[],
): ExcelRowPage['suggestions'] {
  const suggestions = new Map<string, ExcelRowPage['suggestions'][number]>();
  const shown = new Map(rows.map((row) => [row.row, row]));
  const lostId = issues.some((issue) => lacksId(issue, sheet)) ? findOnlyLostId(sheets, sheet) : undefined;
  for (const issue of issues) {
    const column = letterIn(issue);
    const expected = issue.details?.expected;
    for (const place of placesOf(issue)) {
      const row = place.sheet === sheet && shown.get(place.row);
      if (!row || column === undefined) continue;
      const written = row.cells[column]?.trim() ?? '';
      const value =
        typeof expected === 'string'
          ? expected
          : ((lacksId(issue, sheet) ? lostId : undefined) ??
            findNumber(issue, written) ??
            findMeant(written, listKnown(sheets, sheet, column, row)));
      if (value === undefined || value === written) continue;
      suggestions.set(`${column}${row.row}`, { row: row.row, column, value });
    }
  }
  return [...suggestions.values()];
}

/** Whether it is about a row of the sheet without an id of its own. */
function lacksId(issue: ImportIssue, sheet: SheetName): boolean {
  const isLacking = issue.code === 'VALUE_MISSING' || issue.code === 'VALUE_REPEATED';
  return isLacking && issue.lineage?.sheet === sheet && letterIn(issue) === 'A';
}

/** The id by which others name a row that isn't there, if there is but one. */
function findOnlyLostId(sheets: Sheets, sheet: SheetName): string | undefined {
  const known = new Set(sheets[sheet].map(({ cells }) => cells.A?.trim()));
  const lost = [...listNamedIds(sheets)[sheet]].filter((id) => !known.has(id));
  return lost.length === 1 ? lost[0] : undefined;
}

/** The whole number in "48F" or "ca. 420 m", if it is the only one. */
function findNumber({ code }: ImportIssue, written: string): string | undefined {
  const isCount = code === 'REZIZ_COUNT_UNREADABLE';
  const [number = '', ...others] = written.match(/-?\d[\d.,]*/g) ?? [];
  const whole = number.replace(/,0*$/, '');
  if (others.length > 0 || !/^\d+$/.test(whole) || !(isCount || code === 'NUMBER_UNREADABLE'))
    return undefined;
  return isCount && Number(whole) % FIBERS_PER_TUBE !== 0 ? undefined : whole;
}

function listKnown(sheets: Sheets, sheet: SheetName, letter: string, row: SheetRow): Vocabulary {
  const column = columnAt(sheet, letter);
  const target = column && referencedSheet(sheet, column, row);
  if (target) return { kind: 'ID', known: sheets[target].flatMap(({ cells }) => cells.A?.trim() ?? []) };
  const choices = column && helpWith(sheet, column).choices;
  return { kind: choices === MICRODUCT_COLORS_DE ? 'COLOR' : 'WORD', known: (choices ?? []).map(String) };
}
