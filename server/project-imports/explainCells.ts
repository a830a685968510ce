import { sanitizeAttributeValue, sanitizeTextContent } from 'write-excel-file/utility';
import { type AnyColumn, type SheetName, sheetColumns } from '../records/sheets.ts';
import { helpWith } from './columnHelp.ts';
import type { IssueLanguage } from './writeIssue.ts';

/** How far down there is something to choose. */
const LAST_ROW = 5000;

/** The part of a sheet that tells whoever selects a cell what belongs there, and offers what there is to choose. */
export function explainCells(sheet: SheetName, language: IssueLanguage): string {
  const columns: readonly AnyColumn[] = sheetColumns[sheet];
  const letterOf = (column: AnyColumn) => String.fromCharCode(65 + columns.indexOf(column));
  const rules = columns.map((column) => {
    const { text, choices, idsOf } = helpWith(sheet, column);
    const ids = `$A$2:$A$${LAST_ROW}`;
    const source =
      typeof idsOf === 'string'
        ? `${idsOf}!${ids}`
        : idsOf && `INDIRECT($${letterOf(idsOf.column)}2&"!${ids}")`;
    const list = choices ? `"${choices.join(',')}"` : source;
    const place = `${letterOf(column)}2:${letterOf(column)}${LAST_ROW}`;
    const type = list === undefined ? '' : ' type="list"';
    // Only words are a closed choice: a row may well be named before it is written.
    const isStrict = choices === undefined ? '' : ' showErrorMessage="1"';
    const prompt = `promptTitle="${column}" prompt="${sanitizeAttributeValue(text[language])}"`;
    const formula = list === undefined ? '' : `<formula1>${sanitizeTextContent(list)}</formula1>`;
    return `<dataValidation${type} allowBlank="1" showInputMessage="1"${isStrict} ${prompt} sqref="${place}">${formula}</dataValidation>`;
  });
  return `<dataValidations count="${rules.length}">${rules.join('')}</dataValidations>`;
}
