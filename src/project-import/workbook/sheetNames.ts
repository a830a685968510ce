import type { ImportSession } from '../../core/contracts/projectImports.ts';

/** Sheets of a universal workbook, which is made from the template. */
export const UNIVERSAL_SHEET_NAMES = [
  'ProjectInfo',
  'PoP',
  'Schacht',
  'KVz',
  'Muffe',
  'Cables',
  'Connections',
  'SpliceMap',
  'EVS',
  'EVSSpliceMap',
] as const;

export const LEGACY_SHEET_NAMES = [
  'Сводка (Dashboard)',
  'Реестр KVZ',
  'Колодцы и Муфты',
  'Реестр кабелей (LHK)',
  'Карта сварки (Модули)',
  'Кассеты EVS (POP)',
] as const;

/** Sheets with the splices of closures, in both kinds of workbooks. */
export const SPLICE_SHEET_NAMES: readonly string[] = ['SpliceMap', 'Карта сварки (Модули)'];

export type SheetName = (typeof UNIVERSAL_SHEET_NAMES)[number] | (typeof LEGACY_SHEET_NAMES)[number];

/** The sheets that can be corrected. There is always at least one. */
export type SheetList = readonly [SheetName, ...SheetName[]];

const knownSheets: readonly SheetName[] = [...UNIVERSAL_SHEET_NAMES, ...LEGACY_SHEET_NAMES];

/** Returns the known sheets in the workbook's order, or those of a legacy workbook if none is known. */
export function listSheets({ sheetNames = [] }: ImportSession['sourceMetadata']): SheetList {
  const [first, ...others] = sheetNames.flatMap((name) => knownSheets.find((known) => known === name) ?? []);
  return first ? [first, ...others] : LEGACY_SHEET_NAMES;
}

export function isUniversal(sheets: SheetList): boolean {
  return sheets.includes('SpliceMap') || sheets.includes('Cables');
}

export function isUniversalSheet(sheet: SheetName): boolean {
  return UNIVERSAL_SHEET_NAMES.some((name) => name === sheet);
}
