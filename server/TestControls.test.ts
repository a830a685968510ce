/*
 * Tests the test controls over HTTP against a running server: injected failures, withdrawn access,
 * ended sessions, and the restriction to servers started for tests. Each test gets its own server
 * and a client signed in as `office`, so a fault left pending doesn't reach the next test. Faults
 * are injected either with a request to `/test/disturb` or directly through `server.testControls`.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { type StartedServer, startServer } from './startServer.ts';
import { TestClient } from './TestClient.ts';

let server: StartedServer;
let client: TestClient;
beforeEach(async () => {
  server = await startServer({ forTests: true });
  client = await TestClient.signedIn(server.address, 'office');
});
afterEach(() => server.close());

it('injects a failure into the configured number of matching requests, and into no others', async () => {
  // With `after: 1` and `times: 2`, the first request for the projects is answered normally, the
  // second and third are refused, and the fourth is answered again.
  const order = {
    method: 'GET',
    path: '^/projects$',
    after: 1,
    times: 2,
    what: { type: 'REFUSE', status: 429, code: 'RATE_LIMITED', retryAfter: 40 },
  };
  expect((await client.send('POST', '/test/disturb', order)).status).toBe(200);
  // Doesn't match `path`, so it neither fails nor uses up the one request that `after` lets
  // through.
  expect((await client.get('/auth/me')).status).toBe(200);
  expect((await client.get('/projects')).status).toBe(200);
  const refused = await client.get('/projects');
  expect([refused.status, refused.headers.get('Retry-After')]).toEqual([429, '40']);
  expect((await client.get('/projects')).status).toBe(429);
  expect((await client.get('/projects')).status).toBe(200);
});

it('loses the request or its answer, or replaces the answer with a gateway error', async () => {
  const [project] = (await client.get('/projects')).body.items;
  const change = (name: string, version: number) => {
    const input = { name, locality: '', description: null, status: 'ACTIVE', version };
    return client.send('PATCH', `/projects/${project.id}`, input);
  };
  // Without `method` the fault applies to any method, and `times` is 1 by default, so each fault
  // here hits just the next change.
  server.testControls.injectFault({ path: '^/projects/', what: { type: 'HANG_UP' } });
  await expect(change('A', project.version)).rejects.toThrow();
  server.testControls.injectFault({ path: '^/projects/', what: { type: 'LOSE_ANSWER' } });
  await expect(change('B', project.version)).rejects.toThrow();
  // Both changes sent the same version, and the stored one is higher by one only: 'A' was never
  // carried out, while 'B' was, although its sender saw an error.
  expect(server.store.records.projects.get(project.id)).toMatchObject({
    name: 'B',
    version: project.version + 1,
  });
  server.testControls.injectFault({ path: '^/projects/', what: { type: 'GATEWAY_ERROR' } });
  // 'B' has already raised the version, so this change must send the raised one. The status 502 is
  // the default of `GATEWAY_ERROR`.
  expect((await change('C', project.version + 1)).status).toBe(502);
  expect(server.store.records.projects.get(project.id)?.name).toBe('C');
});

it('withdraws a user’s access to a project, and ends the user’s session', async () => {
  const crew = await TestClient.signedIn(server.address, 'crew2');
  const [project] = (await crew.get('/projects')).body.items;
  server.testControls.withdrawAccess(project.id, 'crew2');
  // The status is 403 and not 401, since the session itself is still valid until `endSession`
  // below.
  expect((await crew.get(`/projects/${project.id}`)).status).toBe(403);
  expect((await client.get(`/projects/${project.id}`)).status).toBe(200);
  server.testControls.giveAccess(project.id, 'crew2');
  expect((await crew.get(`/projects/${project.id}`)).status).toBe(200);
  server.testControls.endSession('crew2');
  expect((await crew.get('/auth/me')).status).toBe(401);
});

it('offers test controls and allows other origins only if the server was started for tests', async () => {
  const plain = await startServer();
  const headers = { Origin: 'http://localhost:63315' };
  const answers = await Promise.all(
    [plain, server].map(({ address }) =>
      fetch(`${address}/api/test/calm`, { method: 'POST', headers, body: '{}' }),
    ),
  );
  expect(answers.map(({ status }) => status)).toEqual([404, 200]);
  expect(answers.map((answer) => answer.headers.get('Access-Control-Allow-Origin'))).toEqual([
    null,
    headers.Origin,
  ]);
  // `afterEach` closes only `server`, so this second one has to be closed here.
  await plain.close();
});
