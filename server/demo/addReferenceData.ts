/*
 * Records what is held to be right about a page, as a yardstick for the results of a run. Records,
 * confirmed coverage and one issue all go through the same helper to addReference. Their regions
 * come mostly from the rectangles of lines on the first page, which are found by their exact text.
 * The project must therefore already have a primary document with these lines, and a published run
 * for the issue to refer to.
 */
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ReferenceInput, ReferenceRecordInput } from '../../src/core/contracts/referenceData.ts';
import { addReference } from '../changes/changeReference.ts';
import { found } from '../Refusal.ts';
import type { Demo } from './Demo.ts';

/**
 * Adds what a user has confirmed about the cabinets on the first page of Birkenpark's plan. The results of the last
 * run differ from it in places.
 */
export function addReferenceData({ planning: project, by, office }: Demo): void {
  const document = found([...project.documents.values()].find(({ isPrimary }) => isPrimary));
  // A Map keeps the order of insertion, so this is the published run that was added last, whatever
  // its date.
  const run = found([...project.analyses.values()].findLast(({ publishedAt }) => publishedAt !== null));
  const add = (list: 'records' | 'coverage' | 'issues', input: ReferenceInput) =>
    addReference(project, document, by(office, 22), list, input);
  const place = (text: string) => {
    const line = found(document.pages[0]?.find((candidate) => candidate.text === text));
    return { pageNumber: 1, ...line.rectangle };
  };

  const first = place('KVz 301, Lindenweg 4');
  const last = place('KVz 303, Ahornweg 7');
  const cabinets = { ...first, width: 0.5, height: last.y + last.height - first.y };
  const record = (
    line: string,
    designation: string,
    normalized: FieldValues,
    status: ReferenceRecordInput['status'] = 'CONFIRMED',
  ) =>
    add('records', {
      ...{ region: place(line), objectType: 'Kvz', designation, rawValue: line, normalized },
      ...{ related: [], source: 'Sichtprüfung des Original-PDF', status },
    });
  record('KVz 301, Lindenweg 4', 'KVz 301', { number: '301', address: 'Lindenweg 4' });
  // The confirmed address ends in 18a while the line says 18, so the normalized value differs from
  // the raw text on purpose of comparison.
  record('KVz 302, Lindenweg 18', 'KVz 302', { number: '302', address: 'Lindenweg 18a' });
  // This cabinet isn't looked up as a line of the page. Its region is a strip of its own, as high
  // as the block of cabinets.
  add('records', {
    ...{ region: { ...cabinets, x: 0.6, width: 0.2 }, objectType: 'Kvz', designation: 'KVz 304' },
    ...{ rawValue: 'KVz 304 (von Hand)', normalized: { number: '304' }, related: ['M10'] },
    ...{ source: 'Handnotiz am Rand', status: 'CONFIRMED' },
  });
  record('KVz 306, Ahornweg 11', 'KVz 306', { number: '306' }, 'DRAFT');

  const wholePage = { pageNumber: 1, x: 0, y: 0, width: 1, height: 1 };
  const covered = { metricScope: 'FIELD_RECORDS', status: 'CONFIRMED' } as const;
  add('coverage', {
    ...{ ...covered, region: cabinets, objectType: 'Kvz' },
    note: 'KVz 301 bis 303 mit Nummer und Adresse',
  });
  // No record of this type is added. The confirmed coverage is what tells an empty page from one
  // that nobody has checked.
  add('coverage', {
    ...{ ...covered, region: wholePage, objectType: 'CableLengthMarker' },
    note: 'Auf Blatt 1 stehen keine Längenmarkierungen.',
  });
  add('issues', {
    ...{ region: place('Muffe M11, Schacht S42'), jobId: run.id, code: 'WRONG_MUFFE_OWNER' },
    ...{ observed: { value: 'M11 in S42' }, expected: { value: 'M11 in S41' } },
    ...{ reason: 'Die Linie führt zum Schacht darüber.', correction: 'Am Plan geprüft', status: 'OPEN' },
  });
}
