/*
 * Tests the analysis requests over HTTP: the tests draw a PDF, upload it, run its analysis and
 * check the entries, evidence and edges that come back. The demo site, the signed-in client and
 * the project's base path are set up once and shared, so records pile up from test to test, and
 * the tests look only at the results of their own document or run. The last test is the exception:
 * it starts its own servers from a data file in order to stop one during a run. The helpers form a
 * chain, in which an uploaded document goes to analyse and the ended run goes to entriesOf.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { UploadedDocument } from '../../src/core/contracts/documents.ts';
import { ImportEntry, ImportEntryPage } from '../../src/core/contracts/importEntries.ts';
import {
  AnalysisJob,
  AnalysisJobPage,
  FieldEvidencePage,
  ProposedEdgePage,
} from '../../src/core/contracts/recognition.ts';
import { type PdfPage, writePdf } from '../documents/writePdf.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { type DemoSite, startDemoSite } from '../startDemoSite.ts';
import { startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

let site: DemoSite;
let office: TestClient;
let base: string;
beforeAll(async () => {
  site = await startDemoSite('Erlengrund');
  office = await TestClient.signedIn(site.server.address, 'office');
  base = `/projects/${site.project.id}`;
});
afterAll(() => site.server.close());

/** Uploads a document with one page for each list of lines. */
function upload(...pages: string[][]): Promise<UploadedDocument> {
  // Places the lines of a page 40 apart at the same left edge, so the third line is at y = 180. An
  // empty list gives a page without text, which the test of unsupported plans relies on.
  return uploadDrawn(...pages.map((lines) => lines.map((text, row) => ({ text, x: 50, y: 100 + row * 40 }))));
}

/**
 * Takes lines with their own positions, and a direction where needed, for tests in which the
 * layout decides how labels are read.
 */
async function uploadDrawn(...pages: PdfPage['lines'][]): Promise<UploadedDocument> {
  const bytes = writePdf(pages.map((lines) => ({ width: 595, height: 842, lines })));
  const metadata = { title: 'Plan', documentVersion: '1', originalName: 'plan.pdf' };
  // The PDF fills the whole body, so the metadata travels in a header. Base64url keeps its JSON
  // within the characters that a header may contain.
  const answer = await office.send('POST', `${base}/documents/upload`, new Blob([new Uint8Array(bytes)]), {
    'Content-Type': 'application/pdf',
    'X-Document-Metadata': Buffer.from(JSON.stringify(metadata)).toString('base64url'),
  });
  // An answer that does not fit the contract throws here, so a refused upload fails at once and
  // not later with a missing id.
  return UploadedDocument.parse(answer.body);
}

/**
 * Sends the version that the upload returned, since a different one is refused as STALE_WRITE. The
 * answer is returned unparsed, so that tests can also check the code of a refusal.
 */
function start({ id, version }: UploadedDocument, ocr = true) {
  return office.send('POST', `${base}/documents/${id}/analyses`, { version, ocr });
}

/** Runs an analysis of the document and waits until it has ended. */
async function analyse(document: UploadedDocument, ocr = true): Promise<AnalysisJob> {
  // The request handler reads this time when a run is started, so it has to be set before the
  // request. Nothing polls afterwards: at a duration of 1, the run is expected to have ended by
  // the next request, and the check of the state below fails if it has not.
  site.server.testControls.limitAnalyses(1);
  const { id } = (await start(document, ocr)).body;
  // Removes the limit again, so that runs started directly, as in the test of cancelling, keep
  // their usual duration and can be caught while they are queued.
  site.server.testControls.limitAnalyses(null);
  const run = AnalysisJob.parse((await office.get(`${base}/analyses/${id}`)).body);
  expect(run.state).toBe('REVIEW_REQUIRED');
  return run;
}

/**
 * Reads one page and follows no further ones, which is enough for the nine entries that these
 * tests expect at most.
 */
async function entriesOf({ id }: AnalysisJob): Promise<ImportEntry[]> {
  return ImportEntryPage.parse((await office.get(`${base}/analyses/${id}/entries`)).body).items;
}

/**
 * Sends the version of the entry passed in. To save the same entry again, pass the entry that this
 * returns.
 */
async function save(entry: ImportEntry, fields: object): Promise<ImportEntry> {
  const { id, revisionId, version } = entry;
  const update = { version, fields, proposedAction: 'CREATE', existingObjectId: null };
  const answer = await office.send('PATCH', `${base}/import-drafts/${revisionId}/entries/${id}`, update);
  return ImportEntry.parse(answer.body);
}

// Seven lines are drawn but six entries expected, because the title "Faserkonzept" names no
// object.
it('creates an entry with its region for each line that names an object', async () => {
  const run = await analyse(
    await upload(
      ['Faserkonzept', 'PoP Nord, Nordring 1', 'EVS 70, PoP Nord', 'Schacht S40, Uferweg 40'],
      ['Muffe M9, Schacht S40', 'KVz 301, Lindenweg 4', 'Kabel VK 9, 96F, M9 – KVz 301'],
    ),
  );
  expect(run).toMatchObject({ objectCount: 6, conflictCount: 0, progress: 100, processedPages: 2 });
  expect(run.summary).toMatchObject({ compatibility: { status: 'SUPPORTED' }, warnings: [] });
  const entries = await entriesOf(run);
  // The cable's line gives several fields at once: "96F" becomes rezizCount 96, and "M9 – KVz 301"
  // gives both the line identifier and the types of the two ends. The 12 fibers per tube are not
  // written on the plan.
  expect(entries.map(({ objectType, fields }) => [objectType, fields])).toEqual([
    ['Pop', { designation: 'PoP Nord', address: 'Nordring 1' }],
    ['Evs', { number: 70, popDesignation: 'PoP Nord' }],
    ['Schacht', { number: 'S40', address: 'Uferweg 40' }],
    ['Muffe', { designation: 'M9', schachtNumber: 'S40' }],
    ['Kvz', { number: 'KVz 301', address: 'Lindenweg 4' }],
    [
      'CableConnection',
      {
        ...{ cableDesignation: 'VK 9', lineIdentifier: 'M9 – KVz 301', rezizCount: 96, fibersPerTube: 12 },
        ...{ endAType: 'MUFFE', endBType: 'KVZ' },
      },
    ],
  ]);
  // The five objects before the cable are rated EXACT; the cable, which has a field that its line
  // does not state, is left for review.
  expect(entries.map(({ recognitionMeta }) => recognitionMeta?.category)).toEqual([
    ...['EXACT', 'EXACT', 'EXACT', 'EXACT', 'EXACT', 'REVIEW'],
  ]);
  const cable = entries.at(-1);
  const evidence = await office.get(`${base}/analyses/${run.id}/evidence?entryId=${cable?.id}`);
  // Matching against an array also fixes its length, so the filter by entry must return exactly
  // these three pieces, without evidence of the other entries. The normalized line identifier is
  // split into its two ends here, while the entry's field keeps it as one text.
  expect(FieldEvidencePage.parse(evidence.body).items).toMatchObject([
    { fieldCode: 'cableDesignation', normalized: 'VK 9', source: { pageNumber: 2 } },
    { fieldCode: 'lineIdentifier', normalized: { from: 'M9', to: 'KVz 301' } },
    { fieldCode: 'rezizCount', normalized: 96, regionId: cable?.regions[0]?.id },
  ]);
  // The cable's line also yields the only edge, which runs from M9 to KVz 301 in the order of the
  // line identifier.
  const edges = ProposedEdgePage.parse((await office.get(`${base}/analyses/${run.id}/edges`)).body);
  expect(edges.items).toMatchObject([
    { sourceEntry: { fields: { designation: 'M9' } }, targetEntry: { fields: { number: 'KVz 301' } } },
  ]);
});

it('distinguishes labels with overlapping frames in every analysis', async () => {
  const numbers = ['KVz 61', 'KVz 62', 'KVz 63'];
  // The labels start 20 apart but run at a slant: along a label 100 long, y changes by 60, so its
  // upright frame reaches across the start of the next labels. Position alone therefore does not
  // tell them apart.
  const document = await uploadDrawn(
    numbers.map((number, row) => ({
      ...{ text: `${number}, Am Hang ${row + 1}`, x: 100, y: 300 + row * 20, direction: [0.8, 0.6] },
    })),
  );
  const first = await entriesOf(await analyse(document));
  expect(first.map(({ fields }) => fields.number)).toEqual(numbers);
  const second = await entriesOf(await analyse(document));
  // Equal ids show that the second run matched each label with its own entry, and neither swapped
  // neighbours nor created new entries.
  expect(second.map(({ id, fields }) => [id, fields])).toEqual(first.map(({ id, fields }) => [id, fields]));
});

it('rates a label as exact only if its name and address are unambiguous', async () => {
  const labels: readonly (readonly [category: string, ...lines: string[]])[] = [
    ['EXACT', 'KVz 1, Straße des 17. Juni 12a'],
    ['EXACT', 'KVz 2, Uferweg 5-7, 12345 Musterstadt'],
    ['EXACT', 'KVz 3,', 'Lindenweg 5'],
    // In these labels, the second part may belong to the street's name or be a remark.
    ['REVIEW', 'KVz 4, Große', 'Uferstraße 40'],
    ['REVIEW', 'KVz 5, Am Ring', 'Los 3'],
    ['REVIEW', 'KVz 6, geplant'],
    ['REVIEW', 'KVz 7, Ausbau 2024'],
    ['REVIEW', 'KVz 8, Blatt 2'],
    ['REVIEW', 'KVz 9 (neu), Lindenweg 9'],
  ];
  // Labels are 40 apart and the lines within one only 14. "KVz 3," is at y = 180 and "Lindenweg 5"
  // at 194, while the next label starts at 220, so the two lines belong together.
  const lines = labels.flatMap(([, ...lines], row) =>
    lines.map((text, at) => ({ text, x: 50, y: 100 + row * 40 + at * 14 })),
  );
  const entries = await entriesOf(await analyse(await uploadDrawn(lines)));
  // Comparing the whole list also checks the grouping: the twelve lines must give nine entries, in
  // the order of the labels.
  expect(entries.map(({ recognitionMeta }) => recognitionMeta?.category)).toEqual(
    labels.map(([category]) => category),
  );
});

// Analyses one document twice and changes the results of the first run in between. The second run
// has to recognize the same entries without undoing what the user did to them.
it('finds existing entries again, and keeps edits, reviews and merges', async () => {
  const document = await upload([
    ...['KVz 1, Am Bach 1', 'KVz 2, Am Bach 2', 'KVz 3, Am Bach 3'],
    ...['KVz 4, Am Bach 4', 'KVz 4, Am Bach 5', 'Kabel VK 3, 96F, KVz 1 – KVz 3'],
  ]);
  const first = await analyse(document);
  // The entries come in the order of the lines. The two lines for KVz 4 differ only in their
  // address, so double and twin share the duplicate key Kvz:4.
  const [edited, renamed, untouched, double, twin, cable] = await entriesOf(first);
  if (!edited || !renamed || !untouched || !double || !twin || !cable) throw new Error('Too few entries');
  // One edit changes only the address. The other changes the number itself, so the plan still says
  // KVz 2 while the entry says KVz 20, and comparing numbers would no longer find it.
  await save(edited, { number: 'KVz 1', address: 'Am Bach 1a' });
  await save(renamed, { number: 'KVz 20', address: 'Am Bach 2' });
  expect(double.recognitionMeta).toMatchObject({ category: 'CONFLICT', duplicateKeys: ['Kvz:4'] });
  const merge = {
    ...{ primaryId: double.id, primaryVersion: double.version, reason: 'Derselbe Schrank' },
    ...{ secondaryId: twin.id, secondaryVersion: twin.version },
  };
  const merged = await office.send('POST', `${base}/analyses/${first.id}/merge`, merge);
  // The merge resolves the conflict: the primary entry loses its duplicate key and takes over the
  // region of the secondary one, so it ends up with two regions.
  expect(merged.body).toMatchObject({ status: 'NEW', recognitionMeta: { duplicateKeys: [] } });
  expect(merged.body.regions).toHaveLength(2);
  expect(merged.body.regions[1].entry.id).toBe(double.id);

  const [edge] = (await office.get(`${base}/analyses/${first.id}/edges`)).body.items;
  const { id: edgeId, version, sourceEntryId } = edge;
  // Rejects the edge and clears its target. The second run reads the same cable line again and
  // must neither restore the target nor add another edge.
  await office.send('PATCH', `${base}/analyses/${first.id}/edges/${edgeId}`, {
    ...{ version, sourceEntryId, targetEntryId: null, status: 'REJECTED', reason: 'Es endet woanders' },
  });

  const second = await analyse(document);
  expect((await office.get(`${base}/analyses/${second.id}/edges`)).body.items).toMatchObject([
    { status: 'REJECTED', targetEntryId: null },
  ]);
  const again = await entriesOf(second);
  // The twin is missing here although the plan still has both lines for KVz 4, because the merged
  // entry now stands for both.
  expect(again.map(({ id }) => id)).toEqual([edited.id, renamed.id, untouched.id, double.id, cable.id]);
  // The edited address stays in the fields, and the earlier "Am Bach 1" is kept beside it as a
  // prior difference. The untouched entry has the same version as before, so a repeated run does
  // not count as a change to it.
  expect(again).toMatchObject([
    {
      fields: { address: 'Am Bach 1a' },
      recognitionMeta: { priorDifference: { previousFields: { address: 'Am Bach 1' } } },
    },
    { fields: { number: 'KVz 20' }, status: 'REVIEWING' },
    { version: untouched.version, recognitionMeta: { category: 'EXACT' } },
    { recognitionMeta: { duplicateKeys: [] } },
    { objectType: 'CableConnection' },
  ]);
  // The difference may be absent or null; both mean that there is none.
  expect(again[2]?.recognitionMeta?.priorDifference ?? null).toBeNull();
});

it('adds a recognized object to the entry that a user has already typed for it', async () => {
  const document = await upload(['Schacht S7, Am Tor 7']);
  const draft = await office.send('POST', `${base}/documents/${document.id}/import-draft`, {});
  const typed = await office.send('POST', `${base}/import-drafts/${draft.body.revision.id}/entries`, {
    objectType: 'Schacht',
    fields: { number: 'S 7' },
  });
  // The plan says "S7" and the user typed "S 7", which count as the same number. The run adds its
  // region to the typed entry, whose id and spelling stay as they are.
  expect(await entriesOf(await analyse(document))).toMatchObject([
    { id: typed.body.id, fields: { number: 'S 7' }, regions: [{ pageNumber: 1 }] },
  ]);
});

it.each<[ocr: boolean, code: string]>([
  [true, 'OCR_FAILED'],
  [false, 'OCR_DISABLED'],
])('reports a plan without technical labels as unsupported (OCR %s)', async (ocr, code) => {
  // Page 1 has text that names no object and page 2 has no text, so only the warning for page 2
  // depends on the OCR setting. Such a run still ends in REVIEW_REQUIRED, which analyse checks.
  const run = await analyse(await upload(['Nur eine Zeichnung'], []), ocr);
  expect(run.summary).toMatchObject({
    compatibility: { status: 'UNSUPPORTED' },
    warnings: [
      { pageNumber: 1, code: 'NO_TECHNICAL_LABELS' },
      { pageNumber: 2, code },
    ],
  });
});

it('runs one analysis of a document at a time, which the user can cancel or complete', async () => {
  const document = await upload(['KVz 9, Am Bach 9']);
  const runs = `${base}/documents/${document.id}/analyses`;
  // This refused start must leave no run behind, or the valid start below would be turned down as
  // already running.
  const stale = await office.send('POST', runs, { version: document.version + 1, ocr: true });
  expect(stale.body.code).toBe('STALE_WRITE');
  // Started without analyse and its time limit, so that the run is still unfinished during the
  // requests that follow.
  const { id } = (await start(document)).body;
  expect((await start(document)).body.code).toBe('RECOGNITION_ALREADY_RUNNING');
  expect(AnalysisJobPage.parse((await office.get(runs)).body).items[0]?.state).toBe('QUEUED');
  const path = `${base}/analyses/${id}`;
  expect((await office.send('POST', `${path}/complete`, { version: 0 })).body.code).toBe(
    'RECOGNITION_NOT_READY',
  );
  expect((await office.send('POST', `${path}/cancel`, {})).body).toMatchObject({
    cancelRequested: true,
    state: 'QUEUED',
  });
  // Cancelling first only marks the run, whose state is still QUEUED in the answer above. The
  // state changes later, so it is polled for up to five seconds before a second cancellation is
  // tried.
  await expect.poll(async () => (await office.get(path)).body.state, { timeout: 5000 }).toBe('CANCELLED');
  expect((await office.send('POST', `${path}/cancel`, {})).body.code).toBe('RECOGNITION_NOT_RUNNING');

  // A cancelled run does not prevent a new one of the same document.
  const run = await analyse(document);
  const complete = (version: number) =>
    office.send('POST', `${base}/analyses/${run.id}/complete`, { version });
  expect((await complete(run.version + 1)).body.code).toBe('STALE_WRITE');
  expect((await complete(run.version)).body.state).toBe('COMPLETED');
});

it('completes an analysis that was running when the server stopped', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'analyses-'));
  // Both servers use the same data file, through which the second one learns of the unfinished
  // run.
  const options = { dataFile: join(folder, 'records.json'), forTests: true };
  const stopped = await startServer(options);
  const { id, documents } = findDemoRecord(stopped.store.records.projects, 'name', 'Birkenpark');
  const plan = findDemoRecord(documents, 'title', 'Trassenplan Nord');
  // A longer time than in analyse, so that the run is still going when the server is closed right
  // after the start.
  stopped.testControls.limitAnalyses(500);
  const planner = await TestClient.signedIn(stopped.address, 'office');
  const body = { version: plan.version, ocr: true };
  const run = (await planner.send('POST', `/projects/${id}/documents/${plan.id}/analyses`, body)).body;
  await stopped.close();

  const restarted = await startServer(options);
  // The first client was signed in at the address of the stopped server, so the new server needs
  // its own client.
  const again = await TestClient.signedIn(restarted.address, 'office');
  const read = async () => AnalysisJob.parse((await again.get(`/projects/${id}/analyses/${run.id}`)).body);
  await expect.poll(read).toMatchObject({ state: 'REVIEW_REQUIRED', objectCount: 7 });
  await restarted.close();
  rmSync(folder, { recursive: true });
});
