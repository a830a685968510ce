/**
 * The sheets of a fibre concept as a workbook, with their columns from A on. Rows refer to each other by the ids in
 * their first columns, which the workbook's author chooses.
 */
export const sheetColumns = {
  ProjectInfo: ['ProjectName', 'Locality', 'ConceptVersion', 'Customer', 'Designer', 'Description'],
  PoP: ['PopId', 'PopNumber', 'PhysicalType', 'Address', 'City', 'Note', 'ReviewStatus'],
  Schacht: ['SchachtId', 'Number', 'Address', 'City', 'HousingType', 'HaCount', 'WeCount', 'Note'],
  KVz: [
    'KvzId',
    'Number',
    'Address',
    'City',
    'HousingType',
    'PlannedCassettes',
    'HeaderFibers',
    'HeaderBundles',
    'HaCount',
    'WeCount',
    'Note',
  ],
  Muffe: ['MuffeId', 'SchachtId', 'Designation', 'MuffeType', 'Note'],
  Cables: [
    'CableId',
    'Designation',
    'RezizCount',
    'CableType',
    'CableColor',
    'MicroductSpec',
    'MicroductCount',
    'MicroductDiameterMm',
    'MicroductColor',
    'DesignLengthMeters',
    'Note',
  ],
  Connections: ['CableId', 'FromType', 'FromId', 'ToType', 'ToId', 'ConnectionType', 'Note', 'ReviewStatus'],
  SpliceMap: [
    'MuffeId',
    'IncomingCableId',
    'IncomingHkBd',
    'OutgoingCableId',
    'OutgoingBd',
    'SpliceType',
    'TargetKvzId',
    'HouseDrop',
    'ReferenceEvs',
    'ReviewStatus',
    'Note',
  ],
  EVS: ['EvsId', 'EvsNumber', 'PanelNumber', 'Note'],
  EVSSpliceMap: [
    'EvsId',
    'EvsNumber',
    'CassetteNumber',
    'PositionCode',
    'FiberRange',
    'CableId',
    'HkBd',
    'ReserveStatus',
    'Note',
    'ReviewStatus',
  ],
} as const;

export type SheetName = keyof typeof sheetColumns;
export type AnyColumn = (typeof sheetColumns)[SheetName][number];
type ColumnSets = { readonly [Sheet in SheetName]: Record<(typeof sheetColumns)[Sheet][number], unknown> };
/** The columns of a sheet. For several sheets, only the columns that all of them have. */
export type ColumnOf<Sheet extends SheetName> = keyof ColumnSets[Sheet] & string;

export const sheetNames = Object.keys(sheetColumns) as SheetName[];

/**
 * A row with its number in the workbook. `cells` holds the text of each cell that isn't empty, by the letter of its
 * column in the template. An empty text stands for a formula without a stored result.
 */
export interface SheetRow {
  readonly row: number;
  readonly cells: Readonly<Record<string, string>>;
}

export type Sheets = Readonly<Record<SheetName, readonly SheetRow[]>>;

export interface ColumnPlace {
  readonly sheet: SheetName;
  readonly column: AnyColumn;
}

/** Calls `make` for each sheet of the template. */
export function eachSheet<Value>(make: (sheet: SheetName) => Value): Record<SheetName, Value> {
  return {
    ProjectInfo: make('ProjectInfo'),
    PoP: make('PoP'),
    Schacht: make('Schacht'),
    KVz: make('KVz'),
    Muffe: make('Muffe'),
    Cables: make('Cables'),
    Connections: make('Connections'),
    SpliceMap: make('SpliceMap'),
    EVS: make('EVS'),
    EVSSpliceMap: make('EVSSpliceMap'),
  };
}

export function letterOf<Sheet extends SheetName>(sheet: Sheet, column: ColumnOf<Sheet>): string {
  const columns: readonly string[] = sheetColumns[sheet];
  return String.fromCharCode(65 + columns.indexOf(column));
}

export function lettersOf(sheet: SheetName): string[] {
  return sheetColumns[sheet].map((_, at) => String.fromCharCode(65 + at));
}

/** The column with this letter, if the sheet has one. */
export function columnAt(sheet: SheetName, letter: string): AnyColumn | undefined {
  const columns: readonly AnyColumn[] = sheetColumns[sheet];
  return columns[letter.charCodeAt(0) - 65];
}
