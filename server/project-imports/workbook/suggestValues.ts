import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import type { ExcelRowPage } from '../../../src/core/contracts/importWorkbook.ts';
import { MICRODUCT_COLORS_DE } from '../../../src/project-import/shared/microductColors.ts';
import {
  type AnyColumn,
  columnAt,
  type SheetName,
  type SheetRow,
  type Sheets,
} from '../../records/sheets.ts';
import { helpWith } from '../columnHelp.ts';
import { letterIn, placesOf } from '../findings.ts';
import { FIBERS_PER_TUBE } from '../readCables.ts';
import { canMeanAnother } from './canMeanAnother.ts';
import { findExpected } from './findExpected.ts';
import { findMeant } from './findMeant.ts';
import { findMeantId } from './findMeantId.ts';
import { listLostIds } from './listLostIds.ts';
import { referencedSheet } from './referencedSheet.ts';

/** Suggests values that resolve the issues of these rows, if only one value can be right. */
export function suggestValues(
  issues: readonly ImportIssue[],
  sheets: Sheets,
  sheet: SheetName,
  rows: readonly SheetRow[],
): ExcelRowPage['suggestions'] {
  const suggestions = new Map<string, ExcelRowPage['suggestions'][number]>();
  const shown = new Map(rows.map((row) => [row.row, row]));
  const nameless = findNameless(issues, sheets, sheet);
  for (const issue of issues) {
    const column = letterIn(issue);
    for (const place of placesOf(issue)) {
      const row = place.sheet === sheet && shown.get(place.row);
      if (!row || column === undefined) continue;
      const written = row.cells[column]?.trim() ?? '';
      const value =
        issue.details?.expected === undefined
          ? ((issue === nameless?.issue ? nameless.id : undefined) ??
            findNumber(issue, written) ??
            findText(sheets, sheet, column, row))
          : findExpected(issue, sheets, row);
      if (value === undefined || value === written) continue;
      suggestions.set(`${column}${row.row}`, { row: row.row, column, value });
    }
  }
  return [...suggestions.values()];
}

/**
 * Finds the row without an id to which other rows refer by an id that the sheet lacks. If two rows share an id,
 * either of them may be wrong.
 */
function findNameless(issues: readonly ImportIssue[], sheets: Sheets, sheet: SheetName) {
  const isFault = ({ code }: ImportIssue) => code === 'VALUE_MISSING' || code === 'VALUE_REPEATED';
  const isOfId = (issue: ImportIssue) => issue.lineage?.sheet === sheet && letterIn(issue) === 'A';
  const [nameless, ...others] = issues.filter((issue) => isFault(issue) && isOfId(issue));
  if (nameless?.code !== 'VALUE_MISSING' || others.length > 0) return undefined;
  const [id, ...otherIds] = listLostIds(sheets, sheet);
  return id !== undefined && otherIds.length === 0 ? { issue: nameless, id } : undefined;
}

/** Returns the whole number in "48F" or "ca. 420 m", if it is the only number. */
function findNumber({ code }: ImportIssue, written: string): string | undefined {
  const isCount = code === 'REZIZ_COUNT_UNREADABLE';
  const [number = '', ...others] = written.match(/-?\d[\d.,]*/g) ?? [];
  const whole = number.replace(/,0*$/, '');
  if (others.length > 0 || !/^\d+$/.test(whole) || !(isCount || code === 'NUMBER_UNREADABLE'))
    return undefined;
  return isCount && Number(whole) % FIBERS_PER_TUBE !== 0 ? undefined : whole;
}

/** Returns the only value that a misspelt cell can mean. */
function findText(sheets: Sheets, sheet: SheetName, letter: string, row: SheetRow): string | undefined {
  const written = row.cells[letter]?.trim() ?? '';
  const textsIn = (of: SheetName, at: string) => sheets[of].flatMap(({ cells }) => cells[at]?.trim() || []);
  const column = columnAt(sheet, letter);
  const target = column && referencedSheet(sheet, column, row);
  if (target) {
    const known = textsIn(target, 'A');
    const meant = findMeantId(written, known);
    const isDoubtful =
      meant && isPlace.has(column) && canMeanAnother(written, meant, known, textsIn(sheet, letter));
    return isDoubtful ? undefined : meant;
  }
  const choices = column && helpWith(sheet, column).choices;
  const kind = choices === MICRODUCT_COLORS_DE ? 'COLOR' : 'WORD';
  return findMeant(written, { kind, known: (choices ?? []).map(String) });
}

/** Columns that can be the only ones to mention an object, so that nothing would reveal a wrong suggestion. */
const isPlace: ReadonlySet<AnyColumn> = new Set(['FromId', 'ToId', 'SchachtId'] as const);
