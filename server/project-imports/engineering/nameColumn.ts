/*
 * Translates column headers into words that users understand. Two tables hold the words, and
 * `factWords` is exported separately because it also determines which columns count as facts of an
 * object. `nameColumn` searches both, but first treats the id column of a record sheet as a
 * special case.
 */
import { type AnyColumn, type SheetName, sheetColumns } from '../../records/sheets.ts';
import type { IssueLanguage } from '../writeIssue.ts';

/**
 * Requires a word for each language, so a new language doesn't compile until the tables are
 * complete.
 */
type Words = Readonly<Record<IssueLanguage, string>>;

/** Names of the columns that describe an object. */
export const factWords: Partial<Record<AnyColumn, Words>> = {
  PopNumber: { de: 'Nummer', ru: 'номер' },
  Number: { de: 'Nummer', ru: 'номер' },
  EvsNumber: { de: 'Nummer', ru: 'номер' },
  PanelNumber: { de: 'Panel', ru: 'панель' },
  Designation: { de: 'Bezeichnung', ru: 'обозначение' },
  PhysicalType: { de: 'Typ', ru: 'тип' },
  HousingType: { de: 'Typ', ru: 'тип' },
  MuffeType: { de: 'Typ', ru: 'тип' },
  CableType: { de: 'Typ', ru: 'тип' },
  Address: { de: 'Adresse', ru: 'адрес' },
  City: { de: 'Ort', ru: 'населённый пункт' },
  HeaderFibers: { de: 'Fasern', ru: 'волокна' },
  HeaderBundles: { de: 'Bündel', ru: 'модули' },
  RezizCount: { de: 'Fasern', ru: 'волокна' },
  CableColor: { de: 'Kabelfarbe', ru: 'цвет кабеля' },
  MicroductSpec: { de: 'Rohr', ru: 'труба' },
  MicroductCount: { de: 'Anzahl der Mikrorohre', ru: 'число микротрубок' },
  MicroductDiameterMm: { de: 'Durchmesser in mm', ru: 'диаметр в мм' },
  MicroductColor: { de: 'Mikrorohr-Farbe', ru: 'цвет микротрубки' },
  DesignLengthMeters: { de: 'Länge in m', ru: 'длина в м' },
  Note: { de: 'Anmerkung', ru: 'примечание' },
};

/** Names of the other columns, which `describeRows` doesn't list as facts of an object. */
const otherWords: Partial<Record<AnyColumn, Words>> = {
  ProjectName: { de: 'Projektname', ru: 'название проекта' },
  Locality: { de: 'Ort', ru: 'населённый пункт' },
  PlannedCassettes: { de: 'Anzahl der Kassetten', ru: 'число кассет' },
  HaCount: { de: 'Anzahl der Hausanschlüsse', ru: 'число домовых вводов' },
  WeCount: { de: 'Anzahl der Wohneinheiten', ru: 'число квартир' },
  SchachtId: { de: 'Schacht', ru: 'колодец' },
  MuffeId: { de: 'Muffe', ru: 'муфта' },
  EvsId: { de: 'EVS', ru: 'EVS' },
  CableId: { de: 'Kabel', ru: 'кабель' },
  FromType: { de: 'Anfang', ru: 'начало' },
  FromId: { de: 'Anfang', ru: 'начало' },
  ToType: { de: 'Ende', ru: 'конец' },
  ToId: { de: 'Ende', ru: 'конец' },
  ConnectionType: { de: 'Art der Verbindung', ru: 'тип соединения' },
  IncomingCableId: { de: 'ankommendes Kabel', ru: 'входящий кабель' },
  IncomingHkBd: { de: 'ankommendes Bündel', ru: 'входящий модуль' },
  OutgoingCableId: { de: 'abgehendes Kabel', ru: 'исходящий кабель' },
  OutgoingBd: { de: 'abgehendes Bündel', ru: 'исходящий модуль' },
  SpliceType: { de: 'Art des Spleißes', ru: 'тип сварки' },
  TargetKvzId: { de: 'Ziel-KVz', ru: 'целевой KVz' },
  HouseDrop: { de: 'Adresse des Hauses', ru: 'адрес дома' },
  CassetteNumber: { de: 'Kassette', ru: 'кассета' },
  PositionCode: { de: 'Position', ru: 'позиция' },
  HkBd: { de: 'Bündel', ru: 'модуль' },
  ReserveStatus: { de: 'Status', ru: 'статус' },
};

/**
 * Replaces the word from the tables where a column holds the id of the row's own record instead of
 * a reference to another one.
 */
const ownId: Words = { de: 'Kennung', ru: 'идентификатор' };
/**
 * Sheets whose first column identifies the record in the row. In other sheets, an id in the first
 * column refers to a record elsewhere.
 */
const recordSheets: readonly SheetName[] = ['PoP', 'Schacht', 'KVz', 'Muffe', 'Cables', 'EVS'];

/** Returns the name of a column for users, such as "Länge in m", or its header if there is none. */
export function nameColumn(sheet: SheetName, column: string, language: IssueLanguage): string {
  // `MuffeId` is thus "Kennung" in the sheet `Muffe`, but "Muffe" in `SpliceMap`, where it tells
  // which closure a splice belongs to.
  const isOwnId = recordSheets.includes(sheet) && sheetColumns[sheet][0] === column;
  // No column is in both tables, so their order doesn't matter; if one were, `otherWords` would
  // win. A map accepts any string as a key and, unlike a plain object, finds no inherited names
  // such as `constructor`.
  const words = new Map<string, Words>(Object.entries({ ...factWords, ...otherWords }));
  // `ReviewStatus` is in neither table, for example, so users see that header unchanged.
  return (isOwnId ? ownId : words.get(column))?.[language] ?? column;
}
