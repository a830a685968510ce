import { UploadReader } from '../UploadReader.ts';

/** A sheet of a workbook as it is in the file. */
export interface Table {
  readonly name: string;
  readonly isHidden: boolean;
  /**
   * Displayed texts of the filled cells by row and column number. Empty for a formula whose result isn't stored.
   */
  readonly rows: ReadonlyMap<number, TableRow>;
  /**
   * Cells that are merged with those of other rows, by row and column ("5,10"), with their range ("J5:J6"). All
   * cells of a range have the same text.
   */
  readonly shared: ReadonlyMap<string, string>;
  /** Cells ("5,10") in which "1,125" is a number. As a text, it could also mean thousands. */
  readonly exact: ReadonlySet<string>;
  readonly formulaCells: number;
  /** Rows in which more cells are struck through than not. */
  readonly struckRows: readonly number[];
  /** Number of cells with a comment. */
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

/** Reads all sheets of a workbook. Of sheets whose names weren't requested, only the top is read. */
export function readTables(request: TableRequest, signal?: AbortSignal): Promise<readonly Table[]> {
  return reader.read(request, signal);
}
