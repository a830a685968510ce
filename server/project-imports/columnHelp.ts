/*
 * Holds the help texts, in German and Russian, and the cell formats for the columns of the import
 * template. Small builder functions turn texts and a few settings into entries, and one table
 * collects these by column name. `helpWith` is the way in: it returns the entry from the table,
 * unless the column repeats an id that another sheet defines. In that case it builds a reference
 * to that sheet, so the same column can have different help on different sheets.
 */
import { MICRODUCT_COLORS_DE } from '../../src/project-import/shared/microductColors.ts';
import type { AnyColumn, SheetName } from '../records/sheets.ts';
import type { RecordSheet } from './recordKeys.ts';
import type { IssueLanguage } from './writeIssue.ts';

/**
 * Only `text` is required, and the other fields can be combined: CassetteNumber has both choices
 * and the number format. A column without `isNumber` counts as text, so a new column for
 * quantities has to set the flag.
 */
interface ColumnHelp {
  readonly text: Readonly<Record<IssueLanguage, string>>;
  /**
   * Values offered for the cell. They can be numbers as well as strings, as the cassettes 1 to 3
   * show.
   */
  readonly choices?: readonly (string | number)[];
  /**
   * Offers ids instead of fixed values: those of the given sheet, or of the sheet that another column of the row
   * names.
   */
  readonly idsOf?: RecordSheet | { readonly column: 'FromType' | 'ToType' };
  /** Column width in characters. */
  readonly width?: number;
  /** All other columns are formatted as text, so that a spreadsheet doesn't turn "1-12" into a date. */
  readonly isNumber?: true;
  /** Whether the text may have several lines. */
  readonly isLong?: true;
}

/**
 * Puts the same example into both languages: `ownId('K-1')` mentions K-1 in the German and in the
 * Russian text. It sets neither choices nor `idsOf`, because the user makes up this id.
 */
const ownId = (example: string): ColumnHelp => ({
  text: {
    de: `Frei gewähltes Kürzel, zum Beispiel „${example}“. Die anderen Blätter nennen diese Zeile so.`,
    ru: `Произвольное обозначение, например «${example}». Другие листы ссылаются на эту строку по нему.`,
  },
});
/**
 * For columns whose ids come from one fixed sheet. FromId and ToId are written out in the table
 * instead, because their sheet depends on another cell of the same row.
 */
const reference = (idsOf: RecordSheet, de: string, ru: string): ColumnHelp => ({ idsOf, text: { de, ru } });
/**
 * Leaves `isNumber` unset, so that entries such as the fiber range 25–36 stay as they were typed.
 */
const text = (width: number, de: string, ru: string): ColumnHelp => ({ width, text: { de, ru } });
/**
 * Fixes the width at 40 characters for all long texts, so a change here affects both Description
 * and Note.
 */
const longText = (de: string, ru: string): ColumnHelp => ({ ...text(40, de, ru), isLong: true });
/**
 * Sets the flag that exempts a column from the text format. The width is left open.
 */
const number = (de: string, ru: string): ColumnHelp => ({ isNumber: true, text: { de, ru } });
/**
 * Takes its parameter type from the field, so it accepts lists of strings and of numbers. The
 * column is still formatted as text unless the caller adds `isNumber`, as CassetteNumber does by
 * spreading the result.
 */
const choice = (choices: ColumnHelp['choices'], de: string, ru: string): ColumnHelp => ({
  choices,
  text: { de, ru },
});

/**
 * Shared by FromType and ToType. FromId and ToId depend on the value chosen there, since it
 * decides which sheet's ids they offer.
 */
const endType = choice(['PoP', 'Muffe', 'KVz'], 'Art des Punkts.', 'Тип точки.');
/**
 * The two texts ask for different ends because the direction of a cable counts: `turnUpstream`
 * reports connections that were entered the wrong way round.
 */
const endTexts = {
  FromId: { de: 'Kürzel des Punkts auf der Seite des PoP.', ru: 'Обозначение точки со стороны PoP.' },
  ToId: { de: 'Kürzel des Punkts, zu dem das Kabel führt.', ru: 'Обозначение точки, к которой идёт кабель.' },
};
/**
 * Shared by CableColor and MicroductColor, so both offer the same names, whichever language the
 * help text is in.
 */
const color = choice(MICRODUCT_COLORS_DE, 'Farbe aus der Liste.', 'Цвет из списка.');

/**
 * The record type demands an entry for every column, so a new column doesn't compile until it has
 * help. Entries are found by column name alone, so a text has to suit each sheet that uses the
 * column, except for the ids listed in `homes`.
 */
const columnHelp: Readonly<Record<AnyColumn, ColumnHelp>> = {
  ProjectName: text(30, 'Name des neuen Projekts.', 'Название нового проекта.'),
  Locality: text(24, 'Ort, in dem gebaut wird.', 'Населённый пункт, где идёт строительство.'),
  ConceptVersion: text(16, 'Version des Faserkonzepts.', 'Версия концепции волокон.'),
  Customer: text(30, 'Auftraggeber.', 'Заказчик.'),
  Designer: text(30, 'Planungsbüro.', 'Проектная организация.'),
  Description: longText('Beschreibung, wenn nötig.', 'Описание, если нужно.'),

  PopId: ownId('P-1'),
  PopNumber: text(
    16,
    'Nummer oder Name. Ein Projekt hat genau einen PoP oder MFG.',
    'Номер или название. В проекте ровно один PoP или MFG.',
  ),
  PhysicalType: choice(['POP', 'MFG'], 'POP oder MFG.', 'POP или MFG.'),
  Address: text(28, 'Straße und Hausnummer.', 'Улица и номер дома.'),
  City: text(20, 'Ort.', 'Населённый пункт.'),
  Note: longText('Notiz, wenn nötig.', 'Примечание, если нужно.'),
  ReviewStatus: choice(
    ['CONFIRMED', 'REVIEW_REQUIRED'],
    'CONFIRMED oder leer: geprüft. REVIEW_REQUIRED: muss vor dem Anlegen noch jemand prüfen.',
    'CONFIRMED или пусто: проверено. REVIEW_REQUIRED: нужно проверить до создания проекта.',
  ),

  SchachtId: ownId('S-1'),
  Number: text(16, 'Nummer, wie sie auf dem Plan steht.', 'Номер, как на плане.'),
  HousingType: text(14, 'Gehäusetyp, wenn bekannt.', 'Тип корпуса, если известен.'),
  HaCount: number('Zahl der Hausanschlüsse, wenn bekannt.', 'Число домовых вводов, если известно.'),
  WeCount: number('Zahl der Wohneinheiten, wenn bekannt.', 'Число квартир, если известно.'),

  KvzId: ownId('KVz-1'),
  PlannedCassettes: number('Zahl der geplanten Kassetten.', 'Число запланированных кассет.'),
  HeaderFibers: number('Fasern laut Plankopf, wenn angegeben.', 'Волокна по заголовку плана, если указаны.'),
  HeaderBundles: number('Bündel laut Plankopf, wenn angegeben.', 'Модули по заголовку плана, если указаны.'),

  MuffeId: ownId('M-1'),
  Designation: text(20, 'Bezeichnung, wie sie auf dem Plan steht.', 'Обозначение, как на плане.'),
  MuffeType: choice(
    ['BRANCHING', 'TRANSIT_1_TO_1', 'HOUSE_DISTRIBUTION'],
    'BRANCHING: verzweigt zu KVz. TRANSIT_1_TO_1: führt alle Bündel weiter. HOUSE_DISTRIBUTION: versorgt Häuser.',
    'BRANCHING: разветвление к KVz. TRANSIT_1_TO_1: все модули идут дальше. HOUSE_DISTRIBUTION: питает дома.',
  ),

  CableId: ownId('K-1'),
  RezizCount: number(
    'Fasern des ganzen Kabels: 12, 24, 36 und so weiter.',
    'Волокна всего кабеля: 12, 24, 36 и так далее.',
  ),
  CableType: text(
    18,
    'Zum Beispiel Hauptkabel oder Verteilerkabel.',
    'Например, Hauptkabel или Verteilerkabel.',
  ),
  CableColor: color,
  MicroductSpec: text(
    18,
    'Rohr, in dem das Kabel liegt, wie auf dem Plan: „7x14 rot“ oder „DN50“.',
    'Труба, в которой лежит кабель, как на плане: «7x14 rot» или «DN50».',
  ),
  MicroductCount: number('Zahl der Rohre im Verband.', 'Число трубок в пакете.'),
  MicroductDiameterMm: number('Durchmesser eines Rohrs in Millimetern.', 'Диаметр трубки в миллиметрах.'),
  MicroductColor: color,
  DesignLengthMeters: number('Geplante Länge in Metern.', 'Проектная длина в метрах.'),

  FromType: endType,
  FromId: { idsOf: { column: 'FromType' }, text: endTexts.FromId },
  ToType: endType,
  ToId: { idsOf: { column: 'ToType' }, text: endTexts.ToId },
  ConnectionType: choice(
    ['TRUNK', 'TRANSIT', 'BRANCH', 'DIRECT', 'LOOP'],
    'Darf leer bleiben. TRUNK: PoP–Muffe. TRANSIT: Muffe–Muffe. BRANCH: Muffe–KVz. DIRECT: PoP–KVz. LOOP: KVz–KVz.',
    'Можно не заполнять. TRUNK: PoP–Muffe. TRANSIT: Muffe–Muffe. BRANCH: Muffe–KVz. DIRECT: PoP–KVz. LOOP: KVz–KVz.',
  ),

  IncomingCableId: reference(
    'Cables',
    'Kabel, das vom PoP her ankommt. Bei RESERVE leer.',
    'Кабель, приходящий со стороны PoP. Для RESERVE пусто.',
  ),
  IncomingHkBd: number('Nummer des ankommenden Bündels.', 'Номер приходящего модуля.'),
  OutgoingCableId: reference(
    'Cables',
    'Kabel, das weiterführt. Bei RESERVE das Kabel mit dem freien Bündel, bei HOUSE_DROP leer.',
    'Кабель, идущий дальше. Для RESERVE — кабель со свободным модулем, для HOUSE_DROP пусто.',
  ),
  OutgoingBd: number('Nummer des Bündels im Kabel daneben.', 'Номер модуля в кабеле, указанном рядом.'),
  SpliceType: choice(
    ['SPLICE', 'TRANSIT', 'RESERVE', 'HOUSE_DROP'],
    'SPLICE: weiter zum KVz. TRANSIT: weiter zur nächsten Muffe. RESERVE: bleibt frei. HOUSE_DROP: direkt ins Haus.',
    'SPLICE: дальше к KVz. TRANSIT: к следующей муфте. RESERVE: остаётся свободным. HOUSE_DROP: прямо в дом.',
  ),
  TargetKvzId: reference('KVz', 'KVz, den das Bündel erreicht.', 'KVz, к которому приходит модуль.'),
  HouseDrop: text(
    26,
    'Adresse des Hauses, das dieses Bündel versorgt.',
    'Адрес дома, который питает этот модуль.',
  ),
  ReferenceEvs: number(
    'Nur bei RESERVE: Nummer des EVS, auf den der Plan verweist.',
    'Только для RESERVE: номер EVS, на который ссылается план.',
  ),

  EvsId: ownId('E-1'),
  EvsNumber: number('Nummer des EVS.', 'Номер EVS.'),
  PanelNumber: number('Nummer des Panels, wenn bekannt.', 'Номер панели, если известен.'),
  CassetteNumber: {
    ...choice([1, 2, 3], 'Kassette 1, 2 oder 3.', 'Кассета 1, 2 или 3.'),
    isNumber: true,
  },
  PositionCode: choice(
    ['A', 'B'],
    'A: Fasern 1–12 der Kassette. B: Fasern 13–24.',
    'A: волокна 1–12 кассеты. B: волокна 13–24.',
  ),
  FiberRange: text(
    12,
    'Fasern im EVS, zum Beispiel 25–36. Darf leer bleiben.',
    'Волокна в EVS, например 25–36. Можно не заполнять.',
  ),
  HkBd: number('Nummer des Bündels im Kabel.', 'Номер модуля в кабеле.'),
  ReserveStatus: choice(
    ['ACTIVE', 'RESERVE', 'UNASSIGNED'],
    'ACTIVE: in Betrieb. RESERVE: Reserve, ohne EVS nicht gespleißt. UNASSIGNED: noch offen.',
    'ACTIVE: в работе. RESERVE: резерв, без EVS не сваривается. UNASSIGNED: ещё не решено.',
  ),
};

/** Sheets that define the ids which other sheets repeat under the same column name. */
const homes: Partial<Record<AnyColumn, RecordSheet>> = {
  SchachtId: 'Schacht',
  MuffeId: 'Muffe',
  CableId: 'Cables',
  EvsId: 'EVS',
};

/** Returns the template's help text for a column and the format of its cells. */
export function helpWith(sheet: SheetName, column: AnyColumn): ColumnHelp {
  const home = homes[column];
  // The sheet that defines an id keeps the entry from the table. For CableId, the sheet Cables
  // gets the text about a freely chosen id, while EVSSpliceMap gets the reference to Cables below.
  if (home === undefined || home === sheet) return columnHelp[column];
  // Replaces the whole entry instead of adding to it, because the original text would invite the
  // user to make up a new id where an existing one has to be repeated.
  return reference(home, `Kürzel aus dem Blatt ${home}.`, `Обозначение с листа ${home}.`);
}
