/*
 * Exercises the import requests over HTTP against one server that all the tests here share. They
 * run in order and build on each other's data: the second test deletes the sample draft Lindenhof
 * that the first one reads, and later uploads add drafts of their own. Successful answers mostly
 * go through the contract schemas, so an answer of the wrong shape fails too. Some tests look
 * straight into `server.store`, to prove what was or wasn't kept.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import {
  DraftStage,
  ImportDraftList,
  ImportSession,
  PartialPdfAnalysis,
} from '../../src/core/contracts/projectImports.ts';
import { planPages } from '../demo/addPlans.ts';
import { lockPdf } from '../documents/lockPdf.ts';
import { writePdf } from '../documents/writePdf.ts';
import { draftPlan } from '../project-imports/samples/draftPlan.ts';
import { soundConcept } from '../project-imports/samples/soundConcept.ts';
import { writeWorkbook } from '../project-imports/writeWorkbook.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';
import { allRequests } from './allRequests.ts';

let server: StartedServer;
let office: TestClient;
beforeAll(async () => {
  server = await startServer({ forTests: true });
  office = await TestClient.signedIn(server.address, 'office');
});
afterAll(() => server.close());

/**
 * The default is evaluated at each call, so it picks up the client that `beforeAll` assigned.
 */
async function listDrafts(client = office) {
  return ImportDraftList.parse((await client.get('/project-imports')).body).items;
}

/**
 * Takes the first match of a list that is sorted newest first, so the latest draft wins if a name
 * occurs twice.
 */
async function draftNamed(projectName: string) {
  const draft = (await listDrafts()).find((candidate) => candidate.projectName === projectName);
  if (draft === undefined) throw new Error(`No draft ${projectName}`);
  return draft;
}

it('lists the imports of the company, newest first, with the actions that each allows', async () => {
  const drafts = await listDrafts();
  const times = drafts.map(({ createdAt }) => createdAt);
  // The copy keeps `times` as the server sent it, since `sort` and `reverse` work in place.
  expect(times).toEqual([...times].sort().reverse());
  // Keyed by stage, so if several drafts share a stage, the last of the list stands for it.
  const allowed = Object.fromEntries(
    drafts.map((draft) => [
      draft.displayStage,
      { resume: draft.canResume, cancel: draft.canCancel, delete: draft.canDelete },
    ]),
  );
  expect(allowed).toMatchObject({
    IMPORTED: { resume: false, cancel: false, delete: false },
    CANCELLED: { resume: false, cancel: false, delete: true },
    FAILED: { resume: true, cancel: true, delete: true },
    READY_TO_IMPORT: { resume: true, cancel: true, delete: true },
    UPLOADED: { resume: true, cancel: true, delete: true },
  });
  // Fails when the contract gains a stage that no sample draft is in. Sets ignore order and
  // repeated stages.
  expect(new Set(drafts.map(({ displayStage }) => displayStage))).toEqual(new Set(DraftStage.options));
  const { sessionId } = await draftNamed('Lindenhof');
  const session = ImportSession.parse((await office.get(`/project-imports/${sessionId}`)).body);
  expect(session).toMatchObject({ status: 'REVIEW', previewModel: { project: { name: 'Lindenhof' } } });
});

it('cancels and deletes imports, but none that has become a project', async () => {
  const pathOf = ({ sessionId }: { sessionId: string }) => `/project-imports/${sessionId}`;
  const open = await draftNamed('Lindenhof');
  expect((await office.send('POST', `${pathOf(open)}/cancel`, {})).status).toBe(200);
  // A cancelled import stays in the list. Only the deletion below removes it, after which its path
  // answers 404.
  expect(await draftNamed('Lindenhof')).toMatchObject({ displayStage: 'CANCELLED', canResume: false });
  expect((await office.send('DELETE', pathOf(open), {})).status).toBe(200);
  expect((await office.get(pathOf(open))).status).toBe(404);

  const imported = await draftNamed('Auenviertel');
  expect((await office.send('POST', `${pathOf(imported)}/cancel`, {})).status).toBe(409);
  // An import that became a project is refused by a check of its own, with a code that names the
  // reason. Cancelling it fails with 409 as well.
  const refusal = await office.send('DELETE', pathOf(imported), {});
  expect(refusal.body.code).toBe('CANNOT_DELETE_APPLIED_IMPORT');
});

describe('the requests of an import', () => {
  // Filtered from the table of all requests, so a request that is added under this path later is
  // tested without a change here.
  const requests = allRequests.filter(({ path }) => path.startsWith('/project-imports'));

  it('are refused to employees', async () => {
    const crew = await TestClient.signedIn(server.address, 'crew1');
    const { sessionId } = await draftNamed('Erlenhof');
    // No request carries a body or a content type, so a set with nothing but 403 also shows that
    // the role is checked first. Otherwise the uploads would answer 415.
    const answers = await Promise.all(
      requests.map(({ method, path }) => crew.send(method, path.replace(':sessionId', sessionId))),
    );
    expect(new Set(answers.map(({ status }) => status))).toEqual(new Set([403]));
  });

  it('don’t reveal the imports of another company', async () => {
    const neighbour = await TestClient.signedIn(server.address, 'other.office');
    expect(await listDrafts(neighbour)).toEqual([]);
    const { sessionId } = await draftNamed('Erlenhof');
    // Only these requests can name an import of someone else. They are sent without a body, so the
    // handlers must look up the import before they read a decision.
    const about = requests.filter(({ path }) => path.includes(':sessionId'));
    const answers = await Promise.all(
      about.map(({ method, path }) => neighbour.send(method, path.replace(':sessionId', sessionId))),
    );
    // The same status as for an unknown id, so the answer doesn't tell that the import exists.
    expect(new Set(answers.map(({ status }) => status))).toEqual(new Set([404]));
  });
});

it('describes errors in the user’s language, with the same model hash in every language', async () => {
  const { sessionId } = await draftNamed('Mühlenblick');
  // The header counts only for users whose language setting is automatic, so the test needs such a
  // user.
  const colleague = await TestClient.signedIn(server.address, 'office2');
  const readIn = async (language: string) => {
    const headers = { 'Accept-Language': language };
    const answer = await colleague.send('GET', `/project-imports/${sessionId}`, undefined, headers);
    return ImportSession.parse(answer.body);
  };
  const [german, russian] = [await readIn('de-DE'), await readIn('ru-RU')];
  expect(german.errors[0]?.message).toContain('Vorschau');
  expect(russian.errors[0]?.message).toContain('предпросмотре');
  // Decisions send this hash back for comparison. If it depended on the language, a user who
  // switched languages between looking and deciding would be refused as out of date.
  expect(russian.normalizedModelHash).toBe(german.normalizedModelHash);
});

const types = {
  excel: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  pdf: 'application/pdf',
};

/**
 * The kind picks both the path and the usual content type, which a test can override to send a
 * wrong one. The name is percent-encoded because header values can't carry every character, and
 * the server decodes it again.
 */
function upload(kind: keyof typeof types, bytes: Buffer, name: string, type = types[kind]) {
  return office.send('POST', `/project-imports/${kind}/preview`, new Blob([new Uint8Array(bytes)]), {
    'Content-Type': type,
    'X-Import-Filename': encodeURIComponent(name),
  });
}

it('serves an empty template, and imports a completed one', async () => {
  const template = await office.get('/project-imports/template/excel');
  expect(template.headers.get('Content-Type')).toBe(types.excel);
  // The untouched template is readable, so it creates an import whose summary is invalid, instead
  // of being refused as a file.
  const empty = ImportSession.parse((await upload('excel', template.body, 'Vorlage.xlsx')).body);
  expect(empty.summary.valid).toBe(false);

  const workbook = await writeWorkbook(soundConcept, 'de');
  const { body } = await upload('excel', workbook, 'Lindenhof (März).xlsx');
  expect(ImportSession.parse(body)).toMatchObject({
    ...{ status: 'REVIEW', version: 1, sourceType: 'EXCEL', sourceFilename: 'Lindenhof (März).xlsx' },
    ...{ errors: [], summary: { valid: true } },
  });
  // The newest import comes first, so the one just uploaded is at index 0.
  expect((await listDrafts())[0]).toMatchObject({ sessionId: body.sessionId, projectName: 'Lindenhof' });
});

it('keeps the PDF of an import until the import is deleted', async () => {
  const { sessionId } = PartialPdfAnalysis.parse((await upload('pdf', draftPlan, 'Ahornhof.pdf')).body);
  const path = `/project-imports/${sessionId}`;
  expect((await office.get(`${path}/source-pdf`)).body).toEqual(draftPlan);
  await office.send('DELETE', path, {});
  // Looks into the store, since a request would answer 404 for the deleted import even if its file
  // were left behind.
  expect(server.store.files.read('imports', sessionId)).toBeUndefined();
});

const plan = writePdf(planPages);
/**
 * The addition follows the finished PDF as a comment line, so no object of the document refers to
 * it, and the file must still be refused.
 */
const withScript = Buffer.concat([plan, Buffer.from('\n% << /S /JavaScript /JS (app.alert(1)) >>')]);

// Each case fails at one particular check. The large workbook has 15,728,641 bytes, one more than
// allowed but less than the request's own limit of twice that size, so the handler itself answers.
// Without a fourth value, `upload` sends the usual content type of the kind.
it.each<[code: string, kind: keyof typeof types, bytes: Buffer, type?: string]>([
  ['EXCEL_MIME_INVALID', 'excel', Buffer.from('PK'), 'application/zip'],
  ['FILE_TOO_LARGE', 'excel', Buffer.alloc(15 * 1024 * 1024 + 1)],
  ['INVALID_EXCEL_FORMAT', 'excel', Buffer.from('Lindenhof;Musterstadt')],
  ['PDF_MIME_INVALID', 'pdf', plan, 'text/plain'],
  ['PDF_SIGNATURE_INVALID', 'pdf', Buffer.from('Nur ein Text')],
  ['PDF_CORRUPT', 'pdf', Buffer.from('%PDF-1.7\nkaputt')],
  ['PDF_ENCRYPTED', 'pdf', lockPdf(plan)],
  ['PDF_NO_TEXT_LAYER', 'pdf', writePdf(planPages.map((page) => ({ ...page, lines: [] })))],
  ['PDF_UNSAFE_CONTENT', 'pdf', withScript],
  ['PDF_NOT_FASERKONZEPT', 'pdf', plan],
])('refuses a file with %s, and stores nothing', async (code, kind, bytes, type) => {
  // Compared with the count before the upload, since the sample data and earlier tests leave
  // imports behind.
  const count = server.store.records.imports.size;
  expect((await upload(kind, bytes, 'Plan Süd', type)).body.code).toBe(code);
  expect(server.store.records.imports.size).toBe(count);
});
