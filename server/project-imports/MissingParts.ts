import type { WorkbookContents } from '../records/projectImports.ts';
import type { SheetName, Sheets } from '../records/sheets.ts';

/** What the uploaded workbook lacks of the template. */
export class MissingParts {
  readonly #sheets: ReadonlySet<SheetName>;
  readonly #columns: ReadonlySet<string>;

  /** A sheet that somebody has begun to fill since isn't missing any more, and a POP can be had without one. */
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
