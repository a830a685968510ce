import type { ImportIssue } from '../../core/contracts/importModel.ts';
import { readIssueDetails } from './readIssueDetails.ts';
import { isUniversal, type SheetList, type SheetName } from './sheetNames.ts';

export interface SourceLocation {
  readonly sheet: SheetName;
  readonly row: number | undefined;
  readonly column: string | undefined;
}

/** The sheets that contain an object, by the prefix of its key: in a universal and in a legacy workbook. */
const objectSheets: readonly (readonly [
  prefix: string,
  universal: SheetName | undefined,
  legacy: SheetName,
])[] = [
  ['cable:', 'Cables', 'Реестр кабелей (LHK)'],
  ['kvz:', 'KVz', 'Реестр KVZ'],
  ['muffe:', 'Muffe', 'Колодцы и Муфты'],
  ['schacht:', 'Schacht', 'Колодцы и Муфты'],
  ['evs:', 'EVS', 'Кассеты EVS (POP)'],
  ['pop:', 'PoP', 'Сводка (Dashboard)'],
  ['muffe-', undefined, 'Карта сварки (Модули)'],
  ['pop-', undefined, 'Карта сварки (Модули)'],
];

/** Returns where an issue can be corrected: the cell, the row or at least the sheet. */
export function locateIssueSource(
  issue: Pick<ImportIssue, 'code' | 'objectKey' | 'details' | 'lineage'>,
  sheets: SheetList,
): SourceLocation {
  const { code, objectKey = '', lineage } = issue;
  const details = readIssueDetails(issue);
  const [, universalSheet, legacySheet] = objectSheets.find(([prefix]) => objectKey.startsWith(prefix)) ?? [];
  const ofCode = sheetOfCode(
    code,
    isUniversal(sheets),
    details.scope === 'POP' || objectKey.startsWith('pop:'),
  );
  const isOrphan = code === 'ORPHAN_CABLE_TUBE';
  const candidates = isOrphan
    ? [details.sheet, ofCode, lineage?.sheet]
    : [lineage?.sheet, details.sheet, ofCode, isUniversal(sheets) ? universalSheet : legacySheet];
  const found = candidates.flatMap((name) => sheets.find((sheet) => sheet === name) ?? []);
  // The row of an orphaned tube is that of its cable, which may be in another sheet.
  const isRowElsewhere = isOrphan && details.sheet !== undefined && details.sheet !== lineage?.sheet;
  return {
    sheet: found[0] ?? sheets[0],
    row: isRowElsewhere ? undefined : (details.row ?? lineage?.rowNumber ?? undefined),
    column: details.fields[0]?.column,
  };
}

function sheetOfCode(code: string, isUniversalWorkbook: boolean, isAtPop: boolean): SheetName | undefined {
  if (code !== 'UNALLOCATED_TUBE' && code !== 'ORPHAN_CABLE_TUBE') return undefined;
  if (!isUniversalWorkbook) return 'Карта сварки (Модули)';
  return code === 'UNALLOCATED_TUBE' && isAtPop ? 'EVSSpliceMap' : 'SpliceMap';
}

/** Returns the search text that finds the rows of an issue without a row number. */
export function searchForIssue(issue: Pick<ImportIssue, 'objectKey' | 'details'>): string {
  const { cableSourceId, cableDesignation } = readIssueDetails(issue);
  const { objectKey = '' } = issue;
  const colon = objectKey.lastIndexOf(':');
  return cableSourceId ?? cableDesignation ?? (colon < 0 ? '' : objectKey.slice(colon + 1));
}
