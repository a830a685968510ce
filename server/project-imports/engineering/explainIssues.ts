/*
 * Puts the issues of an import into words for the user. explainIssues surveys the draft once and
 * returns a function that tries specific explanations first: explainSplice for issues in splice
 * rows, explainRoute for the others. If these return undefined, the issue's own message is used,
 * preceded by the name of the object and the column. explainObstacles applies this function to a
 * list of issues and has the result shortened.
 */
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import type { RowPlace } from '../../records/workbookChanges.ts';
import { type Sentence, writeSentence } from '../../records/writeSentence.ts';
import { placesOf } from '../findings.ts';
import { listNumbers } from '../listNumbers.ts';
import type { FullImport } from '../modelOf.ts';
import { keyOf } from '../recordKeys.ts';
import { type Survey, surveyOf, toCount } from '../Survey.ts';
import { isSplicePlace, nameTubesOf, type SplicePlace } from '../Tube.ts';
import { type IssueCode, type IssueLanguage, withoutPlace } from '../writeIssue.ts';
import { askForEnds } from './changeRoute.ts';
import { describeRows } from './describeRows.ts';
import { nameColumn } from './nameColumn.ts';
import { writeShortly } from './writeShortly.ts';

/** Maximum number of reasons listed, so that the user can read all of them before correcting anything. */
const MOST_REASONS = 8;

/** Explains why an action is impossible. */
export function explainObstacles(
  draft: FullImport,
  issues: readonly ImportIssue[],
  language: IssueLanguage,
): string[] {
  return writeShortly(issues, MOST_REASONS, explainIssues(draft, language), language);
}

/**
 * Describes issues by the tubes, cables and places that they are about, since the rows of a planned change may not
 * exist yet.
 */
export function explainIssues(draft: FullImport, language: IssueLanguage): (issue: ImportIssue) => string {
  const survey = surveyOf(draft, language);
  const describe = describeRows(draft, language);
  // The first two facts of a splice row are its two sides. An empty side becomes a dash, and a row
  // that can't be described yields an empty list.
  const describeUse = (place: RowPlace) =>
    (describe(place)?.facts ?? []).slice(0, 2).map(({ value }) => value || '—');
  return (issue) => {
    // An issue may concern several rows, but the first one decides how it's explained. Without a
    // place, it's treated like an issue outside the splice sheets.
    const [place] = placesOf(issue);
    const sentence =
      place && isSplicePlace(place)
        ? explainSplice(survey, issue, place, describeUse, language)
        : explainRoute(survey, issue);
    if (sentence) return writeSentence(language, sentence);
    const { field } = issue.details ?? {};
    const column = place && typeof field === 'string' && nameColumn(place.sheet, field, language);
    const title = place && describe(place)?.title;
    // An object without an id is described by its name, and one without a name by its id.
    const names = [title, survey.subject(issue.objectKey)?.label, place && survey.textAt(place, 'A')];
    // A dash stands for a missing name and is passed over, so the next candidate gets its turn:
    // the title, then the label, then the text in column A. If none is usable, the title is taken
    // as it is.
    const name = names.find((known) => known && known !== '—') ?? title;
    // For example, "KVz 201" and "Kennung" become "KVz 201, Kennung", followed by a colon and the
    // message. Missing parts are left out together with their separators.
    const subject = [name, column].filter(Boolean).join(', ');
    return [subject, withoutPlace(issue.message)].filter(Boolean).join(': ');
  };
}

/** Asks the user for the missing end of a cable. */
function explainRoute(survey: Survey, { code, objectKey = '' }: ImportIssue): Sentence | undefined {
  const cable = code === 'INVALID_CABLE_ENDPOINTS' ? survey.cableOf(objectKey) : undefined;
  if (cable === undefined) return undefined;
  const ends = { fromId: survey.idOf(cable.endA.key), toId: survey.idOf(cable.endB.key) };
  // If both ends are known, there is nothing to ask for, and the general message has to explain
  // the issue.
  const isWhole = ends.fromId !== '' && ends.toId !== '';
  return isWhole ? undefined : askForEnds(cable.cableDesignation, ends);
}

/** Explains an issue in terms of splicing. Undefined if there is no such explanation. */
function explainSplice(
  survey: Survey,
  issue: ImportIssue,
  at: SplicePlace,
  /** Returns the two sides of the splice in a row. */
  describeUse: (place: RowPlace) => readonly string[],
  language: IssueLanguage,
): Sentence | undefined {
  const place = nameOwner(survey, at);
  const cable = survey.cableOf(issue.objectKey ?? '');
  // Without a field this is the text "undefined", which matches no column of a tube, so
  // TUBE_USED_TWICE then falls back to the general message.
  const column = String(issue.details?.field);
  const nameUse = (row: RowPlace) => {
    const [from, to] = describeUse(row);
    // If the incoming tube is missing, both sides name the outgoing one.
    return [from === to ? '—' : from, to].join(' → ');
  };
  switch (issue.code as IssueCode) {
    case 'TUBE_USED_TWICE': {
      // A row can name two tubes, so the column tells which of them the issue is about.
      const tube = listTubes(survey, at).find((named) => named.column === column);
      // Searches the same sheet for another row of the same closure or POP that names the tube.
      // The issue's own row has to be left out, since it would always match.
      const other = survey
        .rows(at.sheet)
        .map(({ number }) => ({ sheet: at.sheet, row: number }))
        .filter(({ row }) => row !== at.row)
        .find((known) => {
          const isHere = nameOwner(survey, known) === place;
          return isHere && listTubes(survey, known).some(({ name }) => name === tube?.name);
        });
      if (tube === undefined) return undefined;
      // If no other row uses the tube, both uses are taken to be in this row, as its incoming and
      // outgoing side.
      if (other === undefined) return { code: 'TUBE_ONTO_ITSELF', values: { tube: tube.name } };
      // Finds what the tube is spliced onto: for tube A in a row A → B, that's B. If no side
      // differs, the tube itself is named. The comparison needs describeUse and listTubes to write
      // tubes alike.
      const partnerAt = (row: RowPlace) => describeUse(row).find((value) => value !== tube.name) ?? tube.name;
      const uses = [other, at].map(partnerAt).join(' · ');
      return { code: 'TUBE_TAKEN', values: { tube: tube.name, place, uses } };
    }
    case 'EVS_HK_BD_OUT_OF_RANGE': {
      if (cable === undefined) return undefined;
      const { cableDesignation, tubeCount: count } = cable;
      // Gathers the excessive tubes from all rows of the issue. With 12 tubes in the cable, rows
      // that name 11, 13 and 14 yield 13 and 14. Cables are compared by identity, so survey.cable
      // and survey.cableOf have to return the same object.
      const numbers = placesOf(issue)
        .filter(isSplicePlace)
        .flatMap((known) => listTubes(survey, known))
        .flatMap((tube) => (tube.cable === cable && tube.number > count ? tube.number : []));
      const tubes = nameTubesOf(cable, listNumbers(numbers));
      return { code: 'TUBES_LACKING', values: { cable: cableDesignation, count, tubes } };
    }
    case 'DUPLICATE_EVS_POSITION': {
      const own = survey.evsUses.find(({ row }) => row.number === at.row);
      // A position consists of unit, cassette and code, so two uses collide only if all three
      // agree. The same code in another cassette is a different position.
      const positionOf = (use: typeof own) => `${use?.unit?.key} ${use?.cassetteNumber} ${use?.positionCode}`;
      const other = survey.evsUses.find((use) => use !== own && positionOf(use) === positionOf(own));
      // Without a second use at this position the result is undefined, and the general message is
      // shown.
      return (
        other && {
          code: 'POSITION_TAKEN',
          values: { use: nameUse(at), other: nameUse({ ...at, row: other.row.number }) },
        }
      );
    }
    case 'CABLE_NOT_AT_PLACE':
      return cable && { code: 'CABLE_ELSEWHERE', values: { cable: cable.cableDesignation, place } };
    case 'SPLICE_LEADS_NOWHERE':
      return { code: 'SPLICE_AIMLESS', values: { use: nameUse(at), place } };
    case 'VALUE_MISSING': {
      const missing = nameColumn(at.sheet, column, language);
      return { code: 'SPLICE_INCOMPLETE', values: { use: nameUse(at), place, missing } };
    }
    case 'REFERENCE_NOT_FOUND': {
      // Other missing references aren't about an EVS, so they keep the general message.
      if (column !== 'EvsNumber') return undefined;
      return { code: 'EVS_LACKING', values: { evs: survey.row('EVSSpliceMap', at.row).text(column) } };
    }
    default:
      return undefined;
  }
}

/** Returns the name of the closure or POP at which a row splices. */
function nameOwner(survey: Survey, { sheet, row }: SplicePlace): string {
  // A splice row names its closure itself. Rows of the other sheet have no such cell and are
  // attributed to the first POP. If the owner can't be found, a dash takes its place.
  const key =
    sheet === 'SpliceMap'
      ? keyOf('Muffe', survey.row(sheet, row).text('MuffeId'))
      : survey.model.pops[0]?.key;
  return survey.subject(key)?.label ?? '—';
}

/** Lists the tubes that a row names. */
function listTubes(survey: Survey, { sheet, row: number }: SplicePlace) {
  const cells = [];
  if (sheet === 'SpliceMap') {
    // The method is detached from its row here, so it mustn't depend on "this".
    const { text } = survey.row(sheet, number);
    cells.push({ column: 'IncomingHkBd', cableId: text('IncomingCableId'), tube: text('IncomingHkBd') });
    cells.push({ column: 'OutgoingBd', cableId: text('OutgoingCableId'), tube: text('OutgoingBd') });
  } else {
    const { text } = survey.row(sheet, number);
    cells.push({ column: 'HkBd', cableId: text('CableId'), tube: text('HkBd') });
  }
  // Tubes without a known cable or a readable number are dropped, so a row of SpliceMap yields up
  // to two tubes and a row of the other sheet up to one.
  return cells.flatMap(({ column, cableId, tube }) => {
    const cable = survey.cable(cableId);
    const count = toCount(tube);
    if (cable === undefined || count === null) return [];
    // The name joins cable and tube, as in "HK 1 HK-Bd 1". Rows are compared by it, so it has to
    // include the cable: tube 1 exists in many cables.
    return { column, cable, number: count, name: `${cable.cableDesignation} ${nameTubesOf(cable, count)}` };
  });
}
