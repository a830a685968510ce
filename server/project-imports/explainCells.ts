import { sanitizeAttributeValue, sanitizeTextContent } from 'write-excel-file/utility';
import { type AnyColumn, type SheetName, sheetColumns } from '../records/sheets.ts';
import { helpWith } from './columnHelp.ts';
import type { IssueLanguage } from './writeIssue.ts';

/** Last row with hints and lists of choices. */
const LAST_ROW = 5000;

/** Returns the XML that adds hints and lists of choices to the cells of a sheet. */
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
    // Only fixed choices are enforced. Ids aren't, since a row may be referred to before it is entered.
    const isStrict = choices === undefined ? '' : ' showErrorMessage="1"';
    const prompt = `promptTitle="${column}" prompt="${sanitizeAttributeValue(text[language])}"`;
    const formula = list === undefined ? '' : `<formula1>${sanitizeTextContent(list)}</formula1>`;
    return `<dataValidation${type} allowBlank="1" showInputMessage="1"${isStrict} ${prompt} sqref="${place}">${formula}</dataValidation>`;
  });
  return `<dataValidations count="${rules.length}">${rules.join('')}</dataValidations>`;
}
