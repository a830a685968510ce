/*
 * Describes single rows of the corrected workbook by a title and a list of facts, so that two
 * states of a row can be compared and told to users. describeRows prepares the sheets, labels and
 * cables of a draft once and returns a function that looks up one place at a time. Splices, EVS
 * positions and connections have descriptions of their own, since their meaning is spread over
 * several columns; the other sheets are described column by column.
 */
import { type AnyColumn, type SheetRow, sheetColumns } from '../../records/sheets.ts';
import type { RowPlace } from '../../records/workbookChanges.ts';
import { showExact } from '../exactMeasure.ts';
import { labelRecords } from '../labelPlaces.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import { readRow } from '../Reading.ts';
import { keyOf, type RecordSheet } from '../recordKeys.ts';
import { nameTubesOf } from '../Tube.ts';
import { correctSheets, withoutEmptyRows } from '../workbook/correctSheets.ts';
import { sheetOfEnd } from '../workbook/referencedSheet.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { factWords } from './nameColumn.ts';

type Words = Readonly<Record<IssueLanguage, string>>;

const words = {
  reserve: { de: 'Reserve', ru: 'резерв' },
  house: { de: 'Hausanschluss', ru: 'ввод в дом' },
  fibers: { de: 'Fasern', ru: 'волокна' },
  cassette: { de: 'Kassette', ru: 'кассета' },
  confirmed: { de: 'bestätigt', ru: 'подтверждено' },
  toReview: { de: 'zu prüfen', ru: 'на проверке' },
} as const satisfies Record<string, Words>;

export interface Fact {
  /** Empty if the value needs no label. */
  readonly word: string;
  readonly value: string;
  /** Whether the fact follows from the others, or isn't worth mentioning beside them. */
  readonly isMinor?: true;
}

export interface RowDescription {
  readonly title: string;
  /** In the same order for all rows of a sheet, so that two states of a row can be compared. */
  readonly facts: readonly Fact[];
}

/** Describes rows of a workbook with the names that users know. */
export function describeRows(
  draft: FullImport,
  language: IssueLanguage,
): (place: RowPlace) => RowDescription | undefined {
  // The draft's changes are applied to the upload first. Two drafts with the same upload but
  // different changes therefore describe the same row differently.
  const sheets = withoutEmptyRows(correctSheets(draft.source.sheets, draft.changes));
  const model = modelOf(draft, language);
  const labels = labelRecords(model);
  const cables = new Map(model.cables.map((cable) => [cable.key, cable]));
  // An id without a label is shown as it is, and an empty one as a dash.
  const nameOf = (sheet: RecordSheet, id: string) => labels.get(keyOf(sheet, id)) ?? (id || '—');
  const word = (name: keyof typeof words) => words[name][language];
  const nameTube = (cableId: string, number: string) => {
    const tube = nameTubesOf(cables.get(keyOf('Cables', cableId)), number || '—');
    // Returns an empty text if there is no cable, which describeSplice needs in order to fall back
    // on the other side.
    return cableId && `${nameOf('Cables', cableId)} ${tube}`;
  };
  const toStatus = (text: string): Fact => {
    // An empty status stays empty. Any text other than "confirmed", in upper or lower case, is
    // shown as still to be reviewed.
    const value = text && word(text.toUpperCase() === 'CONFIRMED' ? 'confirmed' : 'toReview');
    return { word: '', value, isMinor: true };
  };

  const describeSplice = (source: SheetRow): RowDescription => {
    const { text } = readRow('SpliceMap', source);
    const incoming = nameTube(text('IncomingCableId'), text('IncomingHkBd'));
    const outgoing = nameTube(text('OutgoingCableId'), text('OutgoingBd'));
    const house = `${word('house')} ${text('HouseDrop')}`.trim();
    // Types that aren't listed here are described by the outgoing tube.
    const targets = new Map([
      ['RESERVE', word('reserve')],
      ['HOUSE_DROP', house],
    ]);
    // A reserve may name only its outgoing tube, which then stands in for the missing incoming
    // one.
    const tube = incoming || outgoing;
    return {
      title: `${nameOf('Muffe', text('MuffeId'))}, ${tube}`,
      facts: [
        { word: '', value: tube },
        { word: '', value: targets.get(text('SpliceType').toUpperCase()) ?? outgoing },
        toStatus(text('ReviewStatus')),
      ],
    };
  };

  const describePosition = (source: SheetRow): RowDescription => {
    const { text } = readRow('EVSSpliceMap', source);
    const tube = nameTube(text('CableId'), text('HkBd'));
    // An id takes precedence over a number, as it leads to the unit's label; the number serves
    // rows that have no id.
    const unit = text('EvsId') ? nameOf('EVS', text('EvsId')) : `EVS ${text('EvsNumber') || '—'}`;
    const position = `${unit}, ${word('cassette')} ${text('CassetteNumber')}, ${text('PositionCode')}`;
    const isReserve = text('ReserveStatus').toUpperCase() === 'RESERVE';
    // Without a cassette number there is no position to tell, so a reserve is then described by
    // the word alone. With both, the text gives the position first and the word after it.
    const target = [text('CassetteNumber') && position, isReserve && word('reserve')];
    return {
      title: tube,
      facts: [
        { word: '', value: tube },
        { word: '', value: target.filter(Boolean).join(', ') },
        { word: word('fibers'), value: text('FiberRange'), isMinor: true },
        toStatus(text('ReviewStatus')),
      ],
    };
  };

  const describeRoute = (source: SheetRow): RowDescription => {
    const { text } = readRow('Connections', source);
    // An end whose type belongs to no sheet is looked up as a POP. If it isn't found there either,
    // its id or a dash is shown.
    const nameEnd = (type: string, id: string) => nameOf(sheetOfEnd(type) ?? 'PoP', id);
    const route = [nameEnd(text('FromType'), text('FromId')), nameEnd(text('ToType'), text('ToId'))].join(
      ' → ',
    );
    return {
      title: nameOf('Cables', text('CableId')),
      facts: [{ word: '', value: route }, toStatus(text('ReviewStatus'))],
    };
  };

  return ({ sheet, row }) => {
    // Rows are found by their number in the workbook. Their index won't do, because empty rows
    // have been removed.
    const source = sheets[sheet].find((candidate) => candidate.row === row);
    if (source === undefined) return undefined;
    if (sheet === 'SpliceMap') return describeSplice(source);
    if (sheet === 'EVSSpliceMap') return describePosition(source);
    if (sheet === 'Connections') return describeRoute(source);
    const columns: readonly AnyColumn[] = sheetColumns[sheet];
    // Whether a column yields a fact depends on the column alone, never on its value. An emptied
    // cell therefore still has its fact, and the positions of the others don't shift.
    const facts = columns.flatMap((column, index): Fact[] => {
      // Turns the index into a column letter: 0 gives A, 2 gives C. This holds for up to 26
      // columns.
      const value = source.cells[String.fromCharCode(65 + index)]?.trim() ?? '';
      if (column === 'ReviewStatus') return [toStatus(value)];
      const known = factWords[column];
      return known ? [{ word: known[language], value: showExact(column, value) }] : [];
    });
    // Column A supplies the id that leads to the object's name. ProjectInfo describes no such
    // object, so the sheet's own name is its title.
    return { title: sheet === 'ProjectInfo' ? sheet : nameOf(sheet, source.cells.A?.trim() ?? ''), facts };
  };
}
