/*
 * Tests a running server from outside, as an HTTP client and as a browser that loads the client's
 * files. Most tests share one server, whose client files come from a temporary folder, and compare
 * its answers with the records in server.store. They also share those records, so a test that
 * changes a project or an account affects the ones after it. Tests that need other options start
 * their own server and close it themselves.
 */
import { randomUUID } from 'node:crypto';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { ProjectPage } from '../src/core/contracts/projects.ts';
import { WorkSummary } from '../src/core/contracts/work.ts';
import { findDemoRecord } from './findDemoRecord.ts';
import { type StartedServer, startServer } from './startServer.ts';
import { TestClient } from './TestClient.ts';

let server: StartedServer;
let folder: string;
beforeAll(async () => {
  // Gets a unique name, so parallel runs don't meet. The folder serves for the client's files and
  // later for the data file of the restart test.
  folder = mkdtempSync(join(tmpdir(), 'server-'));
  server = await startServer({ dist: folder });
});
afterAll(async () => {
  // The server goes first, as it serves files from the folder.
  await server.close();
  rmSync(folder, { recursive: true });
});

describe('an HTTP client', () => {
  it('signs in, and reads projects and their work page by page', async () => {
    const client = await TestClient.signedIn(server.address, 'crew1');
    const first = ProjectPage.parse((await client.get('/projects?page=1')).body);
    const second = ProjectPage.parse((await client.get('/projects?page=2')).body);
    const { projects } = server.store.records;
    const site = findDemoRecord(projects, 'name', 'Auenviertel');
    // Works out from the records what the client may see: the projects of its own company that are
    // not deleted.
    const open = [...projects.values()].filter(
      ({ companyId, deletedAt }) => companyId === site.companyId && deletedAt === null,
    );
    // A page has 25 items. With 40 open projects, for example, the first page has 25 and the
    // second 15.
    expect([first.items.length, second.items.length]).toEqual([25, Math.min(25, open.length - 25)]);
    expect(second.total).toBe(open.length);

    const work = (await client.get(`/projects/${site.id}/work?page=3`)).body;
    const total = site.kvz.size + site.muffen.size + site.pops.size;
    expect(WorkSummary.parse(work)).toMatchObject({
      total,
      objectCounts: { Pop: { total: site.pops.size } },
    });
    // Two full pages come before the third, so with 60 objects it would have 10.
    expect(work.objects).toHaveLength(Math.min(25, total - 50));
  });

  // The columns are the title, method, path, login, headers, status and code. An empty path stands
  // for the project of someProject, and no login means a client without a session. A project of
  // another company gets a 404, just as if it didn't exist.
  it.each([
    ['without a session', 'GET', '/projects', undefined, undefined, 401, 'UNAUTHORIZED'],
    ['with a wrong token', 'PATCH', '', 'office', { 'X-CSRF-Token': 'guessed' }, 403, 'CSRF_INVALID'],
    ['without the necessary role', 'PATCH', '', 'crew1', undefined, 403, 'FORBIDDEN'],
    ['access to another company’s project', 'GET', '', 'other', undefined, 404, 'NOT_FOUND'],
    ['with a temporary password', 'GET', '', 'newcomer', undefined, 403, 'PASSWORD_CHANGE_REQUIRED'],
  ])('is refused %s', async (_, method, path, login, headers, status, code) => {
    const client = login ? await TestClient.signedIn(server.address, login) : new TestClient(server.address);
    const answer = await client.send(method, path || `/projects/${someProject().id}`, undefined, headers);
    // Compares the whole body, so a refusal may tell nothing besides its code.
    expect([answer.status, answer.body]).toEqual([status, { code }]);
  });

  // Renames the project that someProject looks up by name, so tests that call someProject have to
  // come before this one.
  it('changes a project, and is refused a stale version or an unknown member', async () => {
    const client = await TestClient.signedIn(server.address, 'office');
    // Copies the version as a number. The record itself moves on with the change, which would
    // spoil the comparison with version + 1.
    const { id, version } = someProject();
    const input = { name: 'Neuer Name', locality: '', description: null, status: 'ACTIVE', version };
    const change = (body: object) => client.send('PATCH', `/projects/${id}`, body);

    // The version is right, so only the unknown member can be the cause. The next change succeeds
    // with the same version, which shows that this one left the project alone.
    expect(await change({ ...input, colour: 'red' })).toMatchObject({
      status: 400,
      body: { code: 'VALIDATION_ERROR' },
    });
    expect(await change(input)).toMatchObject({
      status: 200,
      body: { name: 'Neuer Name', version: version + 1 },
    });
    // The identical input is stale now, because the change before it has raised the version.
    expect(await change(input)).toMatchObject({ status: 409, body: { code: 'STALE_WRITE' } });
  });

  it('creates only one project if it sends the form repeatedly', async () => {
    const client = await TestClient.signedIn(server.address, 'office');
    const input = { name: 'Zollhafen', requestId: randomUUID() };
    const create = (body: object) => client.send('POST', '/projects', body);

    // Uses the same requestId as the valid form below. A form that is refused for its input must
    // not use up the id.
    expect(await create({ ...input, name: '' })).toMatchObject({ status: 400 });
    const first = await create(input);
    expect(first).toMatchObject({ status: 200, body: { name: 'Zollhafen', description: null } });
    expect((await create(input)).body).toEqual(first.body);
    // The id is known but the name differs, so the server can't take this for a repetition.
    expect(await create({ ...input, name: 'Zollhof' })).toMatchObject({
      body: { code: 'IDEMPOTENCY_CONFLICT' },
    });
    const [created] = [...server.store.records.projects.values()].filter(({ name }) =>
      name.startsWith('Zoll'),
    );
    expect(created?.id).toBe(first.body.id);
  });

  it('keeps its session when the password changes, while all other sessions end', async () => {
    // Two sessions of one account. No other test here signs in as crew7, whose password is
    // different afterwards.
    const [here, there] = [
      await TestClient.signedIn(server.address, 'crew7'),
      await TestClient.signedIn(server.address, 'crew7'),
    ];
    const newPassword = 'a-much-better-one';
    const change = (currentPassword: string) =>
      here.send('POST', '/me/password', { currentPassword, newPassword, confirmPassword: newPassword });

    // A wrong current password must not end a session or change anything, since the next attempt
    // still works from the same client.
    expect(await change('wrong')).toMatchObject({ status: 422, body: { code: 'PASSWORD_INVALID' } });
    expect(await change('fibre-to-the-home')).toMatchObject({ status: 200 });
    expect((await here.get('/auth/me')).status).toBe(200);
    expect((await there.get('/auth/me')).status).toBe(401);
    // A new client without a session shows that the new password is the one that counts.
    await new TestClient(server.address).signIn('crew7', newPassword);
  });

  it('registers a company and is signed in as its administrator', async () => {
    const client = new TestClient(server.address);
    const input = {
      companyName: 'Neubau',
      login: 'Boss',
      email: 'boss@example.com',
      password: 'long-enough-1',
      confirmPassword: 'long-enough-1',
    };
    const answer = await client.send('POST', '/auth/register-company', input);
    // The login is stored in lower case, so Boss becomes boss.
    expect(answer.body.user).toMatchObject({ login: 'boss', role: 'ADMIN', organizationName: 'Neubau' });
    const again = await client.send('POST', '/auth/register-company', input);
    expect(again).toMatchObject({ status: 409, body: { code: 'LOGIN_ALREADY_TAKEN' } });
    const companies = [...server.store.records.companies.values()];
    // The second attempt was refused for its login and must not leave a company without an
    // administrator behind.
    expect(companies.filter(({ name }) => name === 'Neubau')).toHaveLength(1);
  });

  it('is blocked after ten wrong passwords, even if it sends them in parallel', async () => {
    const guess = () =>
      new TestClient(server.address).send('POST', '/auth/login', { login: 'crew9', password: 'guess' });
    // All 12 guesses are under way together. If a guess were counted only after its password had
    // been checked, more than ten could slip through.
    const answers = await Promise.all(Array.from({ length: 12 }, guess));
    const refused = answers.filter(({ status }) => status === 429);
    // Ten of the 12 guesses are judged and two are blocked. It doesn't matter which ones, because
    // their order isn't fixed.
    expect(refused).toHaveLength(2);
    expect(refused[0]?.body).toEqual({ code: 'RATE_LIMITED' });
    // Number reads the header as seconds, so the block lasts more than three minutes.
    expect(Number(refused[0]?.headers.get('Retry-After'))).toBeGreaterThan(200);
  });
});

describe('the client’s files', () => {
  it('have a content security policy, which names the service if that has a separate origin', async () => {
    // A second server on the same folder, which differs only in the origin of the service.
    const elsewhere = await startServer({ dist: folder, apiOrigin: 'https://api.example' });
    const policyOf = async ({ address }: StartedServer) =>
      (await fetch(address)).headers.get('Content-Security-Policy');
    expect(await policyOf(server)).toContain(
      "default-src 'self'; script-src 'self' 'wasm-unsafe-eval'; img-src 'self' blob:;",
    );
    expect(await policyOf(elsewhere)).toContain("connect-src 'self' https://api.example;");
    await elsewhere.close();
  });

  // A path in the client gets the page even if it contains a dot, but a missing asset gets a 404,
  // so that a browser doesn't take the page for a module. Assets may be kept for 31536000 seconds,
  // which is 365 days, while the page and the worker are checked each time. The encoded slash and
  // the incomplete escape sequence must lead to the page, not to a file outside the folder or an
  // error.
  it.each([
    ['/projects/1/work.title', 200, 'the page', 'no-cache'],
    ['/', 200, 'the page', 'no-cache'],
    ['/sw.js', 200, 'the worker', 'no-cache'],
    ['/assets/main-1a2b.js', 200, 'the module', 'public, max-age=31536000, immutable'],
    ['/assets/gone.js', 404, 'Not found', 'no-cache'],
    ['/..%2Fsecret.txt', 200, 'the page', 'no-cache'],
    ['/%E0%A4%A', 200, 'the page', 'no-cache'],
  ])('answer the path %s', async (path, status, text, caching) => {
    // The folder was empty when the server started, so the server has to look for files when they
    // are requested.
    mkdirSync(join(folder, 'assets'), { recursive: true });
    writeFileSync(join(folder, 'index.html'), 'the page');
    writeFileSync(join(folder, 'sw.js'), 'the worker');
    writeFileSync(join(folder, 'assets', 'main-1a2b.js'), 'the module');
    const answer = await fetch(server.address + path);
    expect([answer.status, await answer.text(), answer.headers.get('Cache-Control')]).toEqual([
      status,
      text,
      caching,
    ]);
  });
});

it('keeps records and sessions across a restart, with a clock that never goes back', async () => {
  // The folder data doesn't exist yet, and the server has to create it.
  const options = { dataFile: join(folder, 'data', 'records.json') };
  const first = await startServer(options);
  const client = await TestClient.signedIn(first.address, 'office');
  const [project] = (await client.get('/projects')).body.items;
  const changed = { name: 'A', locality: 'B', description: null, status: 'ACTIVE', version: project.version };
  await client.send('PATCH', `/projects/${project.id}`, changed);
  // Taken after the change and just before closing, as the latest time that the first server gave
  // out.
  const lastTime = first.store.tick();
  await first.close();

  // The client keeps its address and its session, so the second server has to listen on the same
  // port.
  const port = Number(new URL(first.address).port);
  const second = await startServer({ ...options, port });
  expect((await client.get('/projects')).body.items[0]).toMatchObject({ name: 'A', locality: 'B' });
  // The clock continues from the stored records and doesn't start over, even if both servers run
  // within the same moment.
  expect(second.store.tick()).toBeGreaterThan(lastTime);
  await second.close();
});

/**
 * Returns the live record, so its version is current at each call. The lookup works only as long
 * as the project keeps this name.
 */
function someProject() {
  return findDemoRecord(server.store.records.projects, 'name', 'Feldstraße');
}
