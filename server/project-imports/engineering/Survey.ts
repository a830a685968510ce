import type {
  CassetteNumber,
  ImportCable,
  ImportEvsUnit,
  ImportIssue,
  ImportModel,
  PositionCode,
} from '../../../src/core/contracts/importModel.ts';
import { placesOf } from '../findings.ts';
import { labelPlaces } from '../labelPlaces.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import { type Row, readRow } from '../Reading.ts';
import { needsReview } from '../readCells.ts';
import { keyOf, type RecordSheet } from '../recordKeys.ts';
import { eachSheet, type SheetName, type SheetRow } from '../sheets.ts';
import { correctSheets, withoutEmptyRows } from '../workbook/correctSheets.ts';
import { findIds, idOfRow } from '../workbook/recordIds.ts';
import type { IssueLanguage } from '../writeIssue.ts';

/** What a row of the sheet EVSSpliceMap says, be it right or wrong. */
export interface EvsUse {
  readonly row: Row<'EVSSpliceMap'>;
  readonly cable: ImportCable | undefined;
  readonly hkBd: number | null;
  readonly unit: ImportEvsUnit | undefined;
  readonly cassetteNumber: CassetteNumber | null;
  readonly positionCode: PositionCode | null;
  /** `ACTIVE`, `RESERVE`, `UNASSIGNED`, or whatever else is written there. */
  readonly status: string;
  /** It is to be spliced onto an EVS, wherever that may be. */
  readonly isSpliced: boolean;
}

/**
 * An import as its panels look at it: the records of its model together with the rows that they were read from. A
 * model lacks what can't be built; the panels show it all the same, since that is where it's mended.
 */
export class Survey {
  readonly model: ImportModel;
  readonly evsUses: readonly EvsUse[];
  readonly idOf: (key: string) => string;
  readonly labelOf: ReturnType<typeof labelPlaces>;
  readonly #rows: Readonly<Record<SheetName, ReadonlyMap<number, SheetRow>>>;
  readonly #cables: ReadonlyMap<string, ImportCable>;
  readonly #issues = new Map<string, ImportIssue[]>();

  constructor({ source, changes }: Pick<FullImport, 'source' | 'changes'>, model: ImportModel) {
    const sheets = withoutEmptyRows(correctSheets(source.sheets, changes));
    this.model = model;
    this.#rows = eachSheet((sheet) => new Map(sheets[sheet].map((row) => [row.row, row])));
    this.idOf = findIds(model);
    this.labelOf = labelPlaces(model);
    this.#cables = new Map(model.cables.map((cable) => [cable.key, cable]));
    this.evsUses = this.#listEvsUses();
    for (const issue of model.issues) {
      for (const place of placesOf(issue)) {
        const there = this.#issues.get(idOfRow(place));
        if (there) there.push(issue);
        else this.#issues.set(idOfRow(place), [issue]);
      }
    }
  }

  rows<Sheet extends SheetName>(sheet: Sheet): Row<Sheet>[] {
    return [...this.#rows[sheet].values()].map((row) => readRow(sheet, row));
  }

  /** The row of a record; without cells for one that the service made itself. */
  rowOf<Sheet extends RecordSheet>(sheet: Sheet, { lineage }: Pick<ImportCable, 'lineage'>): Row<Sheet> {
    const row = lineage.rowNumber ?? 0;
    return readRow(sheet, this.#rows[sheet].get(row) ?? { row, cells: {} });
  }

  /** By the id that a cell names. */
  cable(id: string): ImportCable | undefined {
    return this.#cables.get(keyOf('Cables', id));
  }

  issuesAt({ sheet, number }: Row<SheetName>): readonly ImportIssue[] {
    return this.#issues.get(idOfRow({ sheet, row: number })) ?? [];
  }

  #listEvsUses(): EvsUse[] {
    const { evsUnits } = this.model;
    const byKey = new Map(evsUnits.map((unit) => [unit.key, unit]));
    const byNumber = new Map(evsUnits.map((unit) => [unit.number, unit]));
    return this.rows('EVSSpliceMap').map((row) => {
      const evsId = row.text('EvsId');
      const status = row.text('ReserveStatus').toUpperCase() || 'ACTIVE';
      const cassette = Number(row.text('CassetteNumber'));
      const position = row.text('PositionCode').toUpperCase();
      const hasPosition = row.text('CassetteNumber') !== '' || position !== '';
      return {
        row,
        cable: this.cable(row.text('CableId')),
        hkBd: toCount(row.text('HkBd')),
        unit: evsId === '' ? byNumber.get(Number(row.text('EvsNumber'))) : byKey.get(keyOf('EVS', evsId)),
        cassetteNumber: cassette === 1 || cassette === 2 || cassette === 3 ? cassette : null,
        positionCode: position === 'A' || position === 'B' ? position : null,
        status,
        isSpliced: hasPosition || !['RESERVE', 'UNASSIGNED'].includes(status),
      };
    });
  }
}

const surveys = new WeakMap<ImportModel, Survey>();

/** Made once for each state of an import. */
export function surveyOf(draft: FullImport, language: IssueLanguage): Survey {
  const model = modelOf(draft, language);
  const survey = surveys.get(model) ?? new Survey(draft, model);
  surveys.set(model, survey);
  return survey;
}

/** A whole number from 1 on; null for anything else. */
export function toCount(text: string): number | null {
  return /^\d{1,6}$/.test(text) ? Number(text) || null : null;
}

/** Anything but `CONFIRMED` still waits for somebody. */
export function statusOf(row: Parameters<typeof needsReview>[0]): string {
  return needsReview(row) ? row.text('ReviewStatus').toUpperCase() : 'CONFIRMED';
}
