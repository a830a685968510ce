/*
 * Tells in sentences what a set of workbook edits changed, by comparing two states of the same
 * import. Each edited row is described once before and once after the edits, and the facts of both
 * descriptions are compared by position. A row that exists only before is told as a loss, one that
 * exists only after by its new facts.
 */
import type { RowPlace, WorkbookEdits } from '../../records/workbookChanges.ts';
import { writeSentence } from '../../records/writeSentence.ts';
import type { FullImport } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { describeRows, type RowDescription } from './describeRows.ts';

/** Describes edits row by row: "KVz 201: Adresse Lindenweg 9 (bisher Lindenweg 8)". */
export function describeEdits(
  before: FullImport,
  after: FullImport,
  edits: WorkbookEdits,
  language: IssueLanguage,
): string[] {
  const describeBefore = describeRows(before, language);
  const describeAfter = describeRows(after, language);
  return listEditedRows(edits).flatMap((place) => {
    const old = describeBefore(place);
    const own = describeAfter(place);
    // A row found in neither state yields no text.
    if (own === undefined) return old ? [describeLoss(place, old, language)] : [];
    const title = old?.title ?? own.title;
    // Comparing by index works only because describeRows gives the facts of a sheet in a fixed
    // order. For an added row, every earlier value counts as empty, and a fact that already ends
    // the title isn't repeated.
    const changed = own.facts
      .map((fact, index) => ({ ...fact, was: old?.facts[index]?.value ?? '' }))
      .filter(({ value, was }) => value !== was && (old || !title.endsWith(value)));
    // Minor facts, such as a review status, are told only if nothing else changed.
    const major = changed.filter(({ isMinor }) => !isMinor);
    const told = (major.length > 0 ? major : changed).map(({ word, value, was }) => {
      const fact = `${word} ${value || '—'}`.trim();
      return was === '' ? fact : writeSentence(language, { code: 'FACT_CHANGED', values: { fact, was } });
    });
    if (told.length === 0) return [];
    // If an object is renamed, the old name is dropped from the title, since the changed fact contains it.
    const name = changed.find(({ was }) => was !== '' && title.endsWith(was))?.was ?? '';
    // If the tube in "M 4, K 1 Bd 2" changes, the old "K 1 Bd 2" is cut off, and the pattern
    // removes the comma and space left behind, so "M 4" remains.
    const rest = title.slice(0, title.length - name.length).replace(/(?:,| \/) $/, '');
    return [[rest, told.join(', ')].filter(Boolean).join(': ')];
  });
}

function describeLoss(
  { sheet }: RowPlace,
  { title, facts }: RowDescription,
  language: IssueLanguage,
): string {
  if (sheet === 'Connections') {
    // Only the connection is dropped: the cable itself stays.
    const values = { cable: title, route: facts[0]?.value ?? '—' };
    return writeSentence(language, { code: 'CONNECTION_DROPPED', values });
  }
  const told = facts.filter(({ value, isMinor }) => value !== '' && !isMinor && !title.endsWith(value));
  const what = [title, ...told.map(({ value }) => value)].join(', ');
  return writeSentence(language, { code: 'ROW_DROPPED', values: { what } });
}

/** Lists each edited row once. */
export function listEditedRows({ cells, addedRows }: WorkbookEdits): RowPlace[] {
  // A row may have many edited cells and also be listed as added. The joint key of sheet and row
  // reduces these to one place.
  const places = [...addedRows, ...cells].map(
    ({ sheet, row }) => [`${sheet}!${row}`, { sheet, row }] as const,
  );
  return [...new Map(places).values()];
}
