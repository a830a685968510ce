import type { ImportModel } from '../../../src/core/contracts/importModel.ts';
import {
  type ColumnOf,
  eachSheet,
  letterOf,
  type SheetName,
  type SheetRow,
  type Sheets,
  sheetColumns,
} from '../../records/sheets.ts';
import type { WorkbookEdits } from '../../records/workbookChanges.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import { type Row, readRow, readRows } from '../Reading.ts';
import type { RecordSheet } from '../recordKeys.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { copyWith } from './correctImport.ts';
import { correctSheets, nextRowNumber } from './correctSheets.ts';
import { placeOfId } from './recordIds.ts';

/** Thrown if a decision can't be carried out. */
export class Impossible extends Error {
  readonly sentence: Sentence;

  constructor(sentence: Sentence) {
    super(sentence.code);
    this.sentence = sentence;
  }
}

type Texts<Sheet extends SheetName> = { readonly [Column in ColumnOf<Sheet>]?: string | number | null };

/** The current state of an import, and the edits that a decision makes to it. */
export class Workbench {
  readonly model: ImportModel;
  readonly language: IssueLanguage;
  readonly #draft: FullImport;
  readonly #sheets: Sheets;
  readonly #byNumber: Readonly<Record<SheetName, ReadonlyMap<number, SheetRow>>>;
  readonly #cells: WorkbookEdits['cells'][number][] = [];
  readonly #addedRows: WorkbookEdits['addedRows'][number][] = [];
  readonly #nextRows = new Map<SheetName, number>();

  constructor(draft: FullImport, language: IssueLanguage) {
    this.#draft = draft;
    this.language = language;
    this.model = modelOf(draft, language);
    this.#sheets = correctSheets(draft.source.sheets, draft.changes);
    this.#byNumber = eachSheet((sheet) => new Map(this.#sheets[sheet].map((row) => [row.row, row])));
  }

  get edits(): WorkbookEdits {
    return { cells: this.#cells, addedRows: this.#addedRows, removedRows: [] };
  }

  get isUntouched(): boolean {
    return this.#cells.length + this.#addedRows.length === 0;
  }

  /** Returns the import with the edits made so far. */
  preview(): FullImport {
    if (this.isUntouched) return this.#draft;
    return copyWith(this.#draft, {
      cells: [...this.#cells],
      addedRows: [...this.#addedRows],
      removedRows: [],
    });
  }

  /** Returns the rows as they were before the decision. */
  rows<Sheet extends SheetName>(sheet: Sheet): Row<Sheet>[] {
    return readRows(this.#sheets, sheet);
  }

  row<Sheet extends SheetName>(sheet: Sheet, number: number): Row<Sheet> {
    const row = this.#byNumber[sheet].get(number);
    if (row === undefined) throw new Impossible({ code: 'UNKNOWN_OBJECT' });
    return readRow(sheet, row);
  }

  /** Returns the row of the record that a panel has selected. */
  record<Sheet extends SheetName>(sheet: Sheet, id: string): Row<Sheet> {
    const place = placeOfId(id);
    if (place?.sheet !== sheet) throw new Impossible({ code: 'UNKNOWN_OBJECT' });
    return this.row(sheet, place.row);
  }

  /** Returns the row to which others refer by this id. */
  find<Sheet extends RecordSheet>(sheet: Sheet, id: string): Row<Sheet> {
    const [column]: readonly ColumnOf<Sheet>[] = sheetColumns[sheet];
    const row = this.rows(sheet).find((candidate) => column && candidate.text(column) === id);
    if (row === undefined) throw new Impossible({ code: 'UNKNOWN_OBJECT' });
    return row;
  }

  /**
   * Writes texts into cells. Skips cells that already contain the text, and undefined values; `null` clears a cell.
   */
  set<Sheet extends SheetName>(row: Row<Sheet>, texts: Texts<Sheet>): void {
    const cells = this.#byNumber[row.sheet].get(row.number)?.cells ?? {};
    for (const [column, value] of this.#listTexts(texts)) {
      const letter = letterOf(row.sheet, column);
      // A cell to be cleared may contain a formula without a stored result, which also reads as empty.
      const isFormula = texts[column] === null && cells[letter] === '';
      if (row.text(column) === value && !isFormula) continue;
      this.#cells.push({ sheet: row.sheet, row: row.number, column: letter, value });
    }
  }

  /** Clears all cells of a row, so that it counts as empty. */
  clear({ sheet, number }: Row<SheetName>): void {
    for (const column of Object.keys(this.#byNumber[sheet].get(number)?.cells ?? {})) {
      this.#cells.push({ sheet, row: number, column, value: '' });
    }
  }

  /** Adds a row, and returns its number. */
  add<Sheet extends SheetName>(sheet: Sheet, texts: Texts<Sheet>): number {
    const row = this.#nextRows.get(sheet) ?? nextRowNumber(this.#sheets, this.#draft.changes, sheet);
    this.#nextRows.set(sheet, row + 1);
    const cells = this.#listTexts(texts).filter(([, value]) => value !== '');
    this.#addedRows.push({
      sheet,
      row,
      cells: Object.fromEntries(cells.map(([column, value]) => [letterOf(sheet, column), value])),
    });
    return row;
  }

  #listTexts<Sheet extends SheetName>(texts: Texts<Sheet>): [ColumnOf<Sheet>, string][] {
    return Object.entries(texts).flatMap(([column, value]) =>
      value === undefined ? [] : [[column as ColumnOf<Sheet>, String(value ?? '').trim()]],
    );
  }
}
