import type { PositionCode } from '../../src/core/contracts/enumerations.ts';
import type {
  CassetteNumber,
  ImportCable,
  ImportEvsUnit,
  ImportIssue,
  ImportKvz,
  ImportModel,
} from '../../src/core/contracts/importModel.ts';
import { eachSheet, type SheetName, type SheetRow } from '../records/sheets.ts';
import type { RowPlace } from '../records/workbookChanges.ts';
import { looseTubesOf, placesOf } from './findings.ts';
import { labelPlaces, labelRecords } from './labelPlaces.ts';
import { type FullImport, modelOf } from './modelOf.ts';
import { type Row, readRow } from './Reading.ts';
import { needsReview } from './readCells.ts';
import { keyOf, type RecordSheet } from './recordKeys.ts';
import { correctSheets, withoutEmptyRows } from './workbook/correctSheets.ts';
import { findIds, idOfRow } from './workbook/recordIds.ts';
import type { IssueLanguage } from './writeIssue.ts';

/** What a row of the sheet EVSSpliceMap contains, whether valid or not. */
export interface EvsUse {
  readonly row: Row<'EVSSpliceMap'>;
  readonly cable: ImportCable | undefined;
  readonly hkBd: number | null;
  readonly unit: ImportEvsUnit | undefined;
  readonly cassetteNumber: CassetteNumber | null;
  readonly positionCode: PositionCode | null;
  /** `ACTIVE`, `RESERVE`, `UNASSIGNED`, or any other text of the cell. */
  readonly status: string;
  /** Whether the tube is to be spliced onto an EVS, even if the position is still unknown. */
  readonly isSpliced: boolean;
}

/** The object that a finding is about, with the name that users know. */
export interface Subject {
  readonly key: string;
  readonly kind: 'POP' | 'EVS' | 'SCHACHT' | 'MUFFE' | 'KVZ' | 'CABLE';
  readonly id: string;
  readonly label: string;
  readonly address?: string;
}

/**
 * An import as its panels (table of rows, conflicts, engineering review) show it: the records of the model with the
 * rows that they were read from. Includes rows that can't become part of the model, since users correct them there.
 */
export class Survey {
  readonly model: ImportModel;
  readonly evsUses: readonly EvsUse[];
  readonly idOf: (key: string) => string;
  readonly labelOf: ReturnType<typeof labelPlaces>;
  readonly #subjects: ReadonlyMap<string, Subject>;
  readonly #rows: Readonly<Record<SheetName, ReadonlyMap<number, SheetRow>>>;
  readonly #cables: ReadonlyMap<string, ImportCable>;
  readonly #kvzs: ReadonlyMap<string, ImportKvz>;
  readonly #connections: ReadonlyMap<string, Row<'Connections'>>;
  readonly #issues = new Map<string, ImportIssue[]>();

  constructor({ source, changes }: Pick<FullImport, 'source' | 'changes'>, model: ImportModel) {
    const sheets = withoutEmptyRows(correctSheets(source.sheets, changes));
    this.model = model;
    this.#rows = eachSheet((sheet) => new Map(sheets[sheet].map((row) => [row.row, row])));
    this.idOf = findIds(model);
    this.labelOf = labelPlaces(model);
    this.#cables = new Map(model.cables.map((cable) => [cable.key, cable]));
    this.evsUses = this.#listEvsUses();
    this.#subjects = new Map(this.#listSubjects().map((subject) => [subject.key, subject]));
    this.#kvzs = new Map(model.kvzs.map((kvz) => [kvz.key, kvz]));
    const connections = this.rows('Connections').reverse();
    this.#connections = new Map(connections.map((row) => [keyOf('Cables', row.text('CableId')), row]));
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

  /** Returns the row of a record. It has no cells if the record was created automatically. */
  rowOf<Sheet extends RecordSheet>(sheet: Sheet, { lineage }: Pick<ImportCable, 'lineage'>): Row<Sheet> {
    return this.row(sheet, lineage.rowNumber ?? 0);
  }

  /** Finds a cable by its id in the workbook. */
  cable(id: string): ImportCable | undefined {
    return this.cableOf(keyOf('Cables', id));
  }

  cableOf(key: string): ImportCable | undefined {
    return this.#cables.get(key);
  }

  kvzOf(key: string): ImportKvz | undefined {
    return this.#kvzs.get(key);
  }

  /** Returns the row with the ends of a cable. If a cable has several, the first one counts. */
  connectionOf(cableKey: string): Row<'Connections'> | undefined {
    return this.#connections.get(cableKey);
  }

  /** Returns the text of a cell by the letter of its column. */
  textAt({ sheet, row }: RowPlace, letter: string): string {
    return this.#rows[sheet].get(row)?.cells[letter]?.trim() ?? '';
  }

  row<Sheet extends SheetName>(sheet: Sheet, number: number): Row<Sheet> {
    return readRow(sheet, this.#rows[sheet].get(number) ?? { row: number, cells: {} });
  }

  subject(key: string | undefined): Subject | undefined {
    return this.#subjects.get(key ?? '');
  }

  /** Returns the object of an issue: the closure for rows of SpliceMap, the cable for tubes at the POP. */
  subjectOf(issue: ImportIssue): Subject | undefined {
    const loose = looseTubesOf(issue);
    if (loose) return this.subject(loose.scope === 'POP' ? loose.cableKey : issue.objectKey);
    const [place] = placesOf(issue);
    const key =
      place?.sheet === 'SpliceMap'
        ? keyOf('Muffe', this.row('SpliceMap', place.row).text('MuffeId'))
        : issue.objectKey;
    return this.subject(key) ?? this.subject(issue.objectKey);
  }

  /** Returns the place where an issue has to be resolved: for rows of EVSSpliceMap, the start of their cable. */
  placeOf(issue: ImportIssue): Subject | undefined {
    const [place] = placesOf(issue);
    const cable =
      place?.sheet === 'EVSSpliceMap'
        ? this.cable(this.row(place.sheet, place.row).text('CableId'))
        : undefined;
    return this.subject(cable?.endA.key) ?? this.subjectOf(issue);
  }

  issuesAt({ sheet, number }: Row<SheetName>): readonly ImportIssue[] {
    return this.#issues.get(idOfRow({ sheet, row: number })) ?? [];
  }

  #listSubjects(): Subject[] {
    const { pops, evsUnits, schachts, muffes, kvzs, cables } = this.model;
    const addresses = new Map(schachts.map(({ key, address }) => [key, address]));
    const labels = labelRecords(this.model);
    const name = (kind: Subject['kind'], key: string, address = ''): Subject => {
      const isKnown = address !== '' && !address.startsWith('—');
      return { key, kind, id: this.idOf(key), label: labels.get(key) ?? '', ...(isKnown && { address }) };
    };
    return [
      ...pops.map(({ key, address }) => name('POP', key, address)),
      ...evsUnits.map(({ key }) => name('EVS', key)),
      ...schachts.map(({ key, address }) => name('SCHACHT', key, address)),
      ...muffes.map(({ key, schachtKey }) => name('MUFFE', key, addresses.get(schachtKey))),
      ...kvzs.map(({ key, address }) => name('KVZ', key, address)),
      ...cables.map(({ key }) => name('CABLE', key)),
    ];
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

/** Returns the survey of an import. Memoized for each model. */
export function surveyOf(draft: FullImport, language: IssueLanguage): Survey {
  const model = modelOf(draft, language);
  const survey = surveys.get(model) ?? new Survey(draft, model);
  surveys.set(model, survey);
  return survey;
}

/** Parses a whole number from 1. Null for any other text. */
export function toCount(text: string): number | null {
  return /^\d{1,6}$/.test(text) ? Number(text) || null : null;
}

/** Returns the review status of a row. Anything but `CONFIRMED` still has to be reviewed. */
export function statusOf(row: Parameters<typeof needsReview>[0]): string {
  return needsReview(row) ? row.text('ReviewStatus').toUpperCase() : 'CONFIRMED';
}
