import { z } from 'zod';
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import type { ExcelRowPage } from '../../../src/core/contracts/importWorkbook.ts';
import { MICRODUCT_COLORS_DE } from '../../../src/project-import/shared/microductColors.ts';
import { helpWith } from '../columnHelp.ts';
import { columnAt, type SheetName, type SheetRow, type Sheets } from '../sheets.ts';
import { findMeant, type Vocabulary } from './findMeant.ts';
import { referencedSheet } from './referencedSheet.ts';

/** What an issue tells of the cells that cause it. */
const FaultyCells = z.object({
  row: z.int(),
  rows: z.array(z.int()).optional(),
  fields: z.tuple([z.object({ column: z.string() })]),
  /** What the rest of the row calls for. */
  expected: z.string().optional(),
});

/** The values that the issues of these rows call for, where exactly one is right. */
export function suggestValues(
  issues: readonly ImportIssue[],
  sheets: Sheets,
  sheet: SheetName,
  rows: readonly SheetRow[],
): ExcelRowPage['suggestions'] {
  const suggestions = new Map<string, ExcelRowPage['suggestions'][number]>();
  for (const { lineage, details } of issues) {
    const faulty = lineage?.sheet === sheet ? FaultyCells.safeParse(details).data : undefined;
    if (faulty === undefined) continue;
    const { row: first, rows: numbers = [first], fields, expected } = faulty;
    const [{ column }] = fields;
    for (const row of rows.filter((candidate) => numbers.includes(candidate.row))) {
      const written = row.cells[column]?.trim() ?? '';
      const value = expected ?? findMeant(written, listKnown(sheets, sheet, column, row));
      if (value === undefined || value === written) continue;
      suggestions.set(`${column}${row.row}`, { row: row.row, column, value });
    }
  }
  return [...suggestions.values()];
}

function listKnown(sheets: Sheets, sheet: SheetName, letter: string, row: SheetRow): Vocabulary {
  const column = columnAt(sheet, letter);
  const target = column && referencedSheet(sheet, column, row);
  if (target) return { kind: 'ID', known: sheets[target].flatMap(({ cells }) => cells.A?.trim() ?? []) };
  const choices = column && helpWith(sheet, column).choices;
  return { kind: choices === MICRODUCT_COLORS_DE ? 'COLOR' : 'WORD', known: (choices ?? []).map(String) };
}
