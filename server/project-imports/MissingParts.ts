import type { WorkbookContents } from '../records/projectImports.ts';
import type { SheetName, Sheets } from '../records/sheets.ts';

/** Sheets and columns of the template that the uploaded workbook lacks. */
export class MissingParts {
  readonly #sheets: ReadonlySet<SheetName>;
  readonly #columns: ReadonlySet<string>;

  /**
   * A sheet no longer counts as missing once the user has added rows to it. The sheet PoP never does, since a POP
   * is created automatically if there is none.
   */
  constructor(sheets: Sheets, { missingSheets, missingColumns }: Partial<WorkbookContents>) {
    this.#sheets = new Set(missingSheets?.filter((sheet) => sheet !== 'PoP' && sheets[sheet].length === 0));
    this.#columns = new Set(missingColumns?.map(({ sheet, column }) => `${sheet}!${column}`));
  }

  hasSheet(sheet: SheetName): boolean {
    return this.#sheets.has(sheet);
  }

  hasColumn(sheet: SheetName, column: string): boolean {
    return this.#columns.has(`${sheet}!${column}`);
  }
}
