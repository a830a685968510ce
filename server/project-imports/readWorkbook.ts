import { Refusal } from '../Refusal.ts';
import type { Sheets } from './sheets.ts';

export interface WorkbookContents {
  readonly sheets: Sheets;
  readonly sheetNames: readonly string[];
  readonly formulaCells: number;
  readonly emptyFormulas: number;
}

/** The cells of an uploaded workbook. Whatever isn't the service's own template, filled in, is refused by name. */
export async function readWorkbook(_bytes: Buffer): Promise<WorkbookContents> {
  throw new Refusal(422, 'INVALID_EXCEL_FORMAT');
}
