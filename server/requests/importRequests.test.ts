import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { DraftStage, ImportDraftList, ImportSession } from '../../src/core/contracts/projectImports.ts';
import { planPages } from '../demo/addPlans.ts';
import { lockPdf } from '../documents/lockPdf.ts';
import { writePdf } from '../documents/writePdf.ts';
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

async function listDrafts(client = office) {
  return ImportDraftList.parse((await client.get('/project-imports')).body).items;
}

async function draftNamed(projectName: string) {
  const draft = (await listDrafts()).find((candidate) => candidate.projectName === projectName);
  if (draft === undefined) throw new Error(`No draft ${projectName}`);
  return draft;
}

it('lists the imports of the company, the newest first, with what can be done with each', async () => {
  const drafts = await listDrafts();
  const times = drafts.map(({ createdAt }) => createdAt);
  expect(times).toEqual([...times].sort().reverse());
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
  expect(new Set(drafts.map(({ displayStage }) => displayStage))).toEqual(new Set(DraftStage.options));
  const { sessionId } = await draftNamed('Lindenhof');
  const session = ImportSession.parse((await office.get(`/project-imports/${sessionId}`)).body);
  expect(session).toMatchObject({ status: 'REVIEW', previewModel: { project: { name: 'Lindenhof' } } });
});

it('cancels and deletes, but nothing that has become a project', async () => {
  const pathOf = ({ sessionId }: { sessionId: string }) => `/project-imports/${sessionId}`;
  const open = await draftNamed('Lindenhof');
  expect((await office.send('POST', `${pathOf(open)}/cancel`, {})).status).toBe(200);
  expect(await draftNamed('Lindenhof')).toMatchObject({ displayStage: 'CANCELLED', canResume: false });
  expect((await office.send('DELETE', pathOf(open), {})).status).toBe(200);
  expect((await office.get(pathOf(open))).status).toBe(404);

  const imported = await draftNamed('Auenviertel');
  expect((await office.send('POST', `${pathOf(imported)}/cancel`, {})).status).toBe(409);
  const refusal = await office.send('DELETE', pathOf(imported), {});
  expect(refusal.body.code).toBe('CANNOT_DELETE_APPLIED_IMPORT');
});

describe('the requests of an import', () => {
  const requests = allRequests.filter(({ path }) => path.startsWith('/project-imports'));

  it('are refused to every employee', async () => {
    const crew = await TestClient.signedIn(server.address, 'crew1');
    const { sessionId } = await draftNamed('Erlenhof');
    const answers = await Promise.all(
      requests.map(({ method, path }) => crew.send(method, path.replace(':sessionId', sessionId))),
    );
    expect(new Set(answers.map(({ status }) => status))).toEqual(new Set([403]));
  });

  it('know nothing of the imports of another company', async () => {
    const neighbour = await TestClient.signedIn(server.address, 'other.office');
    expect(await listDrafts(neighbour)).toEqual([]);
    const { sessionId } = await draftNamed('Erlenhof');
    const about = requests.filter(({ path }) => path.includes(':sessionId'));
    const answers = await Promise.all(
      about.map(({ method, path }) => neighbour.send(method, path.replace(':sessionId', sessionId))),
    );
    expect(new Set(answers.map(({ status }) => status))).toEqual(new Set([404]));
  });
});

it('says what is wrong in the language of its reader, and means the same import', async () => {
  const { sessionId } = await draftNamed('Mühlenblick');
  const colleague = await TestClient.signedIn(server.address, 'office2');
  const readIn = async (language: string) => {
    const headers = { 'Accept-Language': language };
    const answer = await colleague.send('GET', `/project-imports/${sessionId}`, undefined, headers);
    return ImportSession.parse(answer.body);
  };
  const [german, russian] = [await readIn('de-DE'), await readIn('ru-RU')];
  expect(german.errors[0]?.message).toContain('Vorschau');
  expect(russian.errors[0]?.message).toContain('предпросмотре');
  expect(russian.normalizedModelHash).toBe(german.normalizedModelHash);
});

const plan = writePdf(planPages);

it.each<[code: string, bytes: Buffer, type?: string]>([
  ['PDF_MIME_INVALID', plan, 'text/plain'],
  ['PDF_FILE_TOO_LARGE', Buffer.alloc(50 * 1024 * 1024 + 1)],
  ['PDF_SIGNATURE_INVALID', Buffer.from('Nur ein Text')],
  ['PDF_CORRUPT', Buffer.from('%PDF-1.7\nkaputt')],
  ['PDF_ENCRYPTED', lockPdf(plan)],
  ['PDF_NO_TEXT_LAYER', writePdf(planPages.map((page) => ({ ...page, lines: [] })))],
  ['PDF_UNSAFE_CONTENT', Buffer.concat([plan, Buffer.from('\n% << /S /JavaScript /JS (app.alert(1)) >>')])],
  ['PDF_NOT_FASERKONZEPT', plan],
])('refuses a PDF with %s and keeps nothing of it', async (code, bytes, type = 'application/pdf') => {
  const count = server.store.records.imports.size;
  const answer = await office.send(
    'POST',
    '/project-imports/pdf/preview',
    new Blob([new Uint8Array(bytes)]),
    {
      'Content-Type': type,
      'X-Import-Filename': 'Plan%20S%C3%BCd.pdf',
    },
  );
  expect(answer.body.code).toBe(code);
  expect(server.store.records.imports.size).toBe(count);
});
