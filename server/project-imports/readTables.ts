import { UploadReader } from '../UploadReader.ts';

/** A sheet of a workbook as it is. */
export interface Table {
  readonly name: string;
  readonly isHidden: boolean;
  /** What the filled cells show, by the numbers of their rows and columns; "" for a formula whose result isn't stored. */
  readonly rows: ReadonlyMap<number, TableRow>;
  /** "J5:J6" by the row and column of each cell, as "5,10", that is one with those of other rows. All show its text. */
  readonly shared: ReadonlyMap<string, string>;
  /** The cells, named the same way, where "1,125" is a number: as a text, it could also mean thousands. */
  readonly exact: ReadonlySet<string>;
  readonly formulaCells: number;
  /** Rows that are struck through, but for a few cells at most. */
  readonly struckRows: readonly number[];
  /** How many cells have one. */
  readonly comments: number;
}

export type TableRow = ReadonlyMap<number, string>;

export interface TableRequest {
  readonly bytes: Uint8Array;
  readonly sheetNames: readonly string[];
}

const reader = new UploadReader<TableRequest, Table>(new URL('./workbookProcess.mjs', import.meta.url), {
  megabytes: 512,
  milliseconds: 20_000,
  tooLarge: 'ZIP_BOMB_DETECTED',
  tooSlow: 'ZIP_BOMB_DETECTED',
});

/** All sheets of a workbook. Of those with other names only the top is read. */
export function readTables(request: TableRequest, signal?: AbortSignal): Promise<readonly Table[]> {
  return reader.read(request, signal);
}
