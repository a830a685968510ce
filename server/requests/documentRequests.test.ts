/*
 * Exercises the document routes over HTTP against one demo site that the tests in this file share.
 * Documents stay in the project from test to test, so checks use ids and counts taken within the
 * same test. The office client uploads and edits, while the crew client shows what an employee may
 * read or is refused. Versions matter throughout: a write names the version it was based on.
 */
import type { ChildProcess } from 'node:child_process';
import { subscribe, unsubscribe } from 'node:diagnostics_channel';
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest';
import { ProjectDocument, UploadedDocument } from '../../src/core/contracts/documents.ts';
import { planPages } from '../demo/addPlans.ts';
import { endlessPdf } from '../documents/endlessPdf.ts';
import { lockPdf } from '../documents/lockPdf.ts';
import { placeLines, writePdf } from '../documents/writePdf.ts';
import { found } from '../Refusal.ts';
import { type DemoSite, startDemoSite } from '../startDemoSite.ts';
import { TestClient } from '../TestClient.ts';

let site: DemoSite;
let office: TestClient;
let crew: TestClient;
beforeAll(async () => {
  site = await startDemoSite('Erlengrund');
  office = await TestClient.signedIn(site.server.address, 'office');
  crew = await TestClient.signedIn(site.server.address, 'crew1');
});
afterAll(() => site.server.close());

/**
 * The same bytes are uploaded by several tests, so their documents share one hash.
 */
const plan = writePdf(planPages);
const pathOf = (below: string) => `/projects/${site.project.id}/documents${below}`;

/**
 * The request body is the bare file, so the metadata travels in a header as JSON in base64url,
 * which also carries the ü of the title. Tests override single fields or the content type to
 * provoke a refusal.
 */
function upload(bytes: Buffer, metadata: object = {}, type = 'application/pdf') {
  const told = { title: 'Plan Süd', documentVersion: '1', originalName: 'plan.pdf', ...metadata };
  return office.send('POST', pathOf('/upload'), new Blob([new Uint8Array(bytes)]), {
    'Content-Type': type,
    'X-Document-Metadata': Buffer.from(JSON.stringify(told)).toString('base64url'),
  });
}

it('stores a document with its versions, and reads the text on its pages', async () => {
  const first = UploadedDocument.parse((await upload(plan)).body);
  expect(first).toMatchObject({ title: 'Plan Süd', pageCount: 3, byteSize: plan.length, isCurrent: true });
  // The text is checked on the stored record, because the answer to the upload gives only the
  // number of pages checked above.
  const { pages } = found(site.project.documents.get(first.id));
  expect(pages.map((lines) => lines.map(({ text }) => text))).toEqual(
    planPages.map(({ lines }) => lines.map(({ text }) => text)),
  );
  // Compares the second line of the third page with the place where the writer put it. The height
  // gets more tolerance: x must agree within 0.005, y within 0.05.
  const [read, drawn] = [pages[2]?.[1]?.rectangle, placeLines(found(planPages[2]))[1]?.rectangle];
  expect(read?.x).toBeCloseTo(drawn?.x ?? 0, 2);
  expect(read?.y).toBeCloseTo(drawn?.y ?? 0, 1);

  const replacing = { previousId: first.id, previousVersion: first.version, documentVersion: '2' };
  const second = UploadedDocument.parse((await upload(plan, replacing)).body);
  // The server names the first stored document with the same hash. This holds only while no
  // earlier test has uploaded the same plan.
  expect(second.identicalToId).toBe(first.id);
  // Sending the same replacement again fails because the first document already has a successor.
  // The refused upload adds no version, so the total below stays 2.
  expect((await upload(plan, replacing)).body.code).toBe('DOCUMENT_REPLACED');
  const former = ProjectDocument.parse((await crew.get(pathOf(`/${first.id}`))).body);
  expect(former).toMatchObject({ isCurrent: false, status: 'REPLACED' });
  expect((await crew.get(pathOf(`/${second.id}/versions`))).body.total).toBe(2);
});

it('makes the newest remaining version current when a version is withdrawn', async () => {
  const read = async (id: string) => ProjectDocument.parse((await office.get(pathOf(`/${id}`))).body);
  const replace = async (previousId: string) => {
    // The version is read just before each replacement, since earlier steps may have raised it.
    const { version: previousVersion } = await read(previousId);
    return (await upload(plan, { previousId, previousVersion })).body.id;
  };
  const withdraw = async (id: string) =>
    office.send('DELETE', pathOf(`/${id}`), { version: (await read(id)).version });
  const first = (await upload(plan)).body.id;
  await office.send('PUT', pathOf(`/${first}/primary`), { version: 0 });
  const second = await replace(first);
  // The status is changed from its initial value so that the check after the withdrawal can tell a
  // restored status from a default one.
  const reviewed = { version: 0, title: 'Plan Süd', description: '', status: 'REVIEW' };
  await office.send('PATCH', pathOf(`/${second}`), reviewed);
  const third = await replace(second);
  // Each replacement takes over the primary mark, which has now moved from the first document
  // through the second to the third.
  expect(await read(second)).toMatchObject({ isCurrent: false, isPrimary: false, status: 'REPLACED' });

  const place = { x: 0.1, y: 0.1, width: 0.2, height: 0.1, pageNumber: 1, note: '', selectionType: 'OBJECT' };
  const origin = { objectType: 'Project', objectId: site.project.id };
  await office.send('POST', pathOf(`/${third}/regions`), { ...place, ...origin });
  const sources = `/projects/${site.project.id}/object-sources/Project?ids=${site.project.id}`;
  // An object without visible sources may have no item, which counts as 0.
  const countSources = async (client: TestClient) =>
    (await client.get(sources)).body.items[site.project.id]?.total ?? 0;
  const known = await countSources(crew);

  await withdraw(third);
  // The second version gets back the status it had before it was replaced, not merely the current
  // mark.
  expect(await read(second)).toMatchObject({ isCurrent: true, isPrimary: true, status: 'REVIEW' });
  expect((await crew.get(pathOf(`/${second}/versions`))).body.total).toBe(2);
  // Crews can no longer open the withdrawn document.
  expect([await countSources(crew), await countSources(office)]).toEqual([known - 1, known]);

  // Withdrawing the second version, which is no longer current, leaves the fourth in place. When
  // the fourth goes too, the second is skipped because it is withdrawn, and the first becomes
  // current again.
  const fourth = await replace(second);
  await withdraw(second);
  expect(await read(fourth)).toMatchObject({ isCurrent: true, isPrimary: true });
  await withdraw(fourth);
  expect(await read(first)).toMatchObject({ isCurrent: true, isPrimary: true });
  await withdraw(first);
  // With its last version withdrawn, the chain has no successor for the primary mark. Documents of
  // other chains don't take it over.
  expect((await crew.get(pathOf('/primary'))).body.document).toBeNull();
  expect((await crew.get(pathOf(`/${first}`))).body.code).toBe('DOCUMENT_WITHDRAWN');
});

// Rows without metadata or type use the defaults of upload, so each row breaks a single condition.
// The last one fails because the original name contains a path.
it.each<[code: string, bytes: Buffer, metadata?: object, type?: string]>([
  ['PDF_SIGNATURE_INVALID', Buffer.from('Nur ein Text')],
  ['PDF_CORRUPT', Buffer.from('%PDF-1.7\nkaputt')],
  ['PDF_PASSWORD_PROTECTED', lockPdf(plan)],
  ['PDF_TYPE_INVALID', plan, {}, 'text/plain'],
  ['PDF_METADATA_INVALID', plan, { originalName: '../plan.pdf' }],
])('refuses an upload with %s, and stores nothing', async (code, bytes, metadata, type) => {
  // Other tests leave documents behind, so the size is compared with its value before the upload
  // instead of with 0.
  const count = site.project.documents.size;
  expect((await upload(bytes, metadata, type)).body.code).toBe(code);
  expect(site.project.documents.size).toBe(count);
});

it('stops reading a file when the client closes the connection', async () => {
  const readers: ChildProcess[] = [];
  const addReader = (message: unknown) => readers.push(Object(message).process);
  // Node publishes a message on this channel for each child process it creates. The subscription
  // must exist before the uploads, or their readers would be missed.
  subscribe('child_process', addReader);
  onTestFinished(() => void unsubscribe('child_process', addReader));
  const endless = endlessPdf();
  // The maximum number of files that are read at the same time.
  const left = [1, 2, 3].map(() => upload(endless).catch(() => 'left'));
  // Waits until the three readers run. If the connections were closed earlier, an upload could end
  // before it had a process to stop.
  await expect.poll(() => readers.length).toBe(left.length);
  site.server.http.closeAllConnections();
  // A closed connection rejects the request, which the catch turns into this word. An upload that
  // had been answered would show up as a response instead.
  expect(await Promise.all(left)).toEqual(['left', 'left', 'left']);
  // This happens long before the time limit, which would also stop the readers.
  await expect.poll(() => readers.every(({ killed }) => killed)).toBe(true);
  // The three uploads had used up the limit, so this success shows that they gave their places
  // back.
  expect((await upload(plan)).status).toBe(200);
});

it('serves ranges of a file', async () => {
  const { id } = (await upload(plan)).body;
  const read = (Range: string) => crew.send('GET', pathOf(`/${id}/file`), undefined, { Range });
  // Both ends of a range are inclusive: 10-19 means ten bytes, which is subarray(10, 20).
  const middle = await read('bytes=10-19');
  expect(middle.status).toBe(206);
  expect(middle.headers.get('Content-Range')).toBe(`bytes 10-19/${plan.length}`);
  expect(middle.body).toEqual(plan.subarray(10, 20));
  expect((await read('bytes=-5')).body).toEqual(plan.subarray(-5));
  // The last byte has the index length - 1, so a range that starts at the length contains nothing.
  expect((await read(`bytes=${plan.length}-`)).status).toBe(416);
});

it('links a region to an object, and creates a draft entry from another region', async () => {
  const { id } = (await upload(plan)).body;
  const regions = pathOf(`/${id}/regions`);
  const place = { x: 0.1, y: 0.1, width: 0.2, height: 0.1, pageNumber: 1, note: '', selectionType: 'OBJECT' };
  // Coordinates are fractions of the page. Here 0.9 + 0.2 = 1.1 passes the right edge.
  const outside = await office.send('POST', regions, { ...place, x: 0.9 });
  expect(outside.body.code).toBe('PDF_REGION_INVALID');
  expect((await crew.send('POST', regions, place)).status).toBe(403);

  const entryData = {
    ...{ objectType: 'Kvz', fields: { number: '301' }, proposedAction: 'CREATE' },
    ...{ existingObjectId: null, regionIds: [] },
  };
  const drafted = await office.send('POST', regions, { ...place, entryData });
  const entry = found(site.project.importEntries.get(drafted.body.entry.id));
  // The request sent an empty list of regions. The server adds the id of the region it has just
  // created, which the client couldn't know.
  expect(entry).toMatchObject({ fields: { number: '301' }, regionIds: [drafted.body.id] });

  const origin = { objectType: 'Project', objectId: site.project.id };
  const linked = (await office.send('POST', regions, { ...place, ...origin })).body;
  const sources = `/projects/${site.project.id}/object-sources/Project?ids=${site.project.id}`;
  const { items } = (await crew.get(sources)).body;
  // The lengths of the arrays must match too, so the region of the draft entry isn't listed as a
  // source of the project.
  expect(items[site.project.id].regions).toMatchObject([{ id: linked.id, documentId: id, pageNumber: 1 }]);

  const moved = { version: 0, rectangle: { x: 0, y: 0, width: 1, height: 1 }, ...{ note: 'neu' } };
  // Setting the object's type and id to null removes the link, so the origin in the answer is
  // null.
  const body = { ...moved, selectionType: 'NOTE', objectType: null, objectId: null };
  expect((await office.send('PATCH', `${regions}/${linked.id}`, body)).body).toMatchObject({
    width: 1,
    origin: null,
    version: 1,
  });
  // The edit raised the version from 0 to 1, so a deletion based on version 0 is refused and one
  // based on version 1 goes through.
  expect((await office.send('DELETE', `${regions}/${linked.id}`, { version: 0 })).body.code).toBe(
    'STALE_WRITE',
  );
  expect((await office.send('DELETE', `${regions}/${linked.id}`, { version: 1 })).status).toBe(200);
});
