import type { ImportIssue } from '../../core/contracts/importModel.ts';
import { readIssueDetails } from './readIssueDetails.ts';
import { isUniversal, type SheetList, type SheetName } from './sheetNames.ts';

/** Where in the workbook something stands. */
export interface SourceLocation {
  readonly sheet: SheetName;
  readonly row: number | undefined;
  readonly column: string | undefined;
}

/** Where the rows of an object stand, by the beginning of its key: in the workbook of today, and in the older one. */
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

/** The cell, row or at least sheet in which an issue is to be mended. */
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
  // The row of such an issue is that of the cable, which may stand in another sheet.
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

/** What finds the rows of an issue that names none. */
export function searchForIssue(issue: Pick<ImportIssue, 'objectKey' | 'details'>): string {
  const { cableSourceId, cableDesignation } = readIssueDetails(issue);
  const { objectKey = '' } = issue;
  const colon = objectKey.lastIndexOf(':');
  return cableSourceId ?? cableDesignation ?? (colon < 0 ? '' : objectKey.slice(colon + 1));
}
