/*
 * Runs against one demo site that the first hook starts and the tests share, so a record added by
 * one test is still there for those after it. The ids of the primary document and of its project's
 * last published analysis are taken from the site's own records and go into the paths. The tests
 * then go through HTTP, where contract schemas parse the reports and lists, and one test also
 * edits a stored record directly to show what the rating doesn't depend on.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { QualityReport, ReferenceRecordPage } from '../../src/core/contracts/referenceData.ts';
import { found } from '../Refusal.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
let base: string;
let jobId: string;
beforeAll(async () => {
  site = await startDemoSite('Birkenpark');
  office = await site.signIn('office');
  const { documents, analyses } = site.project;
  const document = found([...documents.values()].find(({ isPrimary }) => isPrimary));
  base = `/documents/${document.id}/reference`;
  // Unpublished analyses are skipped, and the last published one in stored order is rated.
  jobId = found([...analyses.values()].findLast(({ publishedAt }) => publishedAt !== null)).id;
});
afterAll(() => site.server.close());

/**
 * The path already has a jobId, so extra filters must start with an ampersand, as in
 * '&kind=CONFLICT'.
 */
async function rate(query = ''): Promise<QualityReport> {
  const { body } = await office('GET', `${base}/quality?jobId=${jobId}${query}`);
  return QualityReport.parse(body);
}

it('rates an analysis by confirmed references, and counts false positives only in fully checked regions', async () => {
  const report = await rate();
  expect(report).toMatchObject({ status: 'PARTIALLY_VALIDATED', checkedPages: [1], confirmedCount: 3 });
  // A conflict counts twice, as a false positive and as a false negative. For Kvz, 302 and 303
  // make fp 2, and 302 and 304 make fn 2. With the single match 301, precision and recall are both
  // 1 / (1 + 2). A type with nothing to count gets null instead of a division by zero.
  expect(report.results).toMatchObject([
    { objectType: 'Kvz', tp: 1, fp: 2, fn: 2, precision: 1 / 3, recall: 1 / 3, f1: 1 / 3 },
    { objectType: 'CableLengthMarker', tp: 0, fp: 0, fn: 0, precision: null, recall: null, f1: null },
  ]);
  const names = report.items.map(({ kind, reference, candidate }) => [
    kind,
    reference?.normalized.number,
    candidate?.normalized.number,
  ]);
  // A missing side shows as undefined: 304 has no recognized candidate, and KVz 303 has no
  // reference.
  expect(names).toEqual([
    ['MATCH', '301', 'KVz 301'],
    ['CONFLICT', '302', 'KVz 302'],
    ['FALSE_NEGATIVE', '304', undefined],
    ['FALSE_POSITIVE', undefined, 'KVz 303'],
  ]);
  expect((await rate('&kind=CONFLICT')).total).toBe(1);
  // Page 2 isn't among the checked pages, so the status changes although the analysis is the same.
  expect((await rate('&pageNumber=2')).status).toBe('NOT_VALIDATED');
});

it('counts only confirmed references, and compares them with the values that were originally recognized', async () => {
  const region = { pageNumber: 1, x: 0.1, y: 0.1, width: 0.2, height: 0.1 };
  const record = {
    ...{ region, objectType: 'Evs', designation: 'EVS 70', rawValue: 'EVS 70, PoP Nord' },
    ...{ normalized: { number: 70 }, related: [], source: 'Sichtprüfung', status: 'DRAFT' },
  };
  const { body } = await office('POST', `${base}/records`, record);
  // A draft leaves no trace in the rating, not even a row with zeros.
  expect((await rate('&objectType=Evs')).results).toEqual([]);

  const confirmed = { ...record, version: body.version, status: 'CONFIRMED' };
  expect((await office('PATCH', `${base}/records/${body.id}`, confirmed)).status).toBe(200);
  // The first write has raised the version, so repeating it with the old version must be refused.
  expect((await office('PATCH', `${base}/records/${body.id}`, confirmed)).body.code).toBe('STALE_WRITE');
  // Recall is 1 / (1 + 0), but precision stays null despite the match.
  expect((await rate('&objectType=Evs')).results).toMatchObject([{ tp: 1, precision: null, recall: 1 }]);

  const entry = found(
    [...site.project.importEntries.values()].find(({ objectType }) => objectType === 'Evs'),
  );
  // The entry now says 71 while the reference says 70. The match must survive, which shows that
  // later edits of an entry don't affect the rating.
  entry.fields = { ...entry.fields, number: 71 };
  expect((await rate('&objectType=Evs')).results).toMatchObject([{ tp: 1 }]);
});

it.each([
  ['records?objectType=Kvz&status=DRAFT', 1],
  ['records?objectType=Schacht', 0],
  ['coverage?pageNumber=1', 2],
  ['issues?code=WRONG_MUFFE_OWNER&status=OPEN', 1],
  ['issues?code=WRONG_CABLE', 0],
])('lists the reference data for %s', async (path, total) => {
  const { body } = await office('GET', `${base}/${path}`);
  expect(ReferenceRecordPage.parse(body).total).toBe(total);
});

it('refuses a region outside of the document, and all requests of employees', async () => {
  const coverage = {
    ...{ objectType: 'Kvz', metricScope: 'FIELD_RECORDS', note: 'x', status: 'DRAFT' },
    region: { pageNumber: 4, x: 0, y: 0, width: 1, height: 1 },
  };
  // The page number 4 is what puts this region outside of the document.
  expect((await office('POST', `${base}/coverage`, coverage)).body.code).toBe('PDF_REGION_INVALID');
  const crew = await site.signIn('crew1');
  expect((await crew('GET', `${base}/records`)).status).toBe(403);
});
