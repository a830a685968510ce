/*
 * Tests who may change a company and its accounts, and how sessions and drive consents end. All
 * tests share one server, so changes made by one remain for the next. The table of refusals
 * therefore names accounts by login, and the logins are turned into the ids of this server just
 * before sending.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

let server: StartedServer;
let office: TestClient;
beforeAll(async () => {
  server = await startServer();
  office = await TestClient.signedIn(server.address, 'office');
});
afterAll(() => server.close());

// Each row holds the title, the login of the sender, the method, the path, the body, and the
// expected status and code. Accounts of another company are answered with 404 and not 403, as if
// they did not exist.
it.each([
  ['changes of the company by an employee', 'crew1', 'PATCH', '/company', {}, 403, 'FORBIDDEN'],
  [
    'the photo storage settings to an employee',
    'crew1',
    'GET',
    '/storage/photo',
    undefined,
    403,
    'FORBIDDEN',
  ],
  [
    'changes of another company’s account',
    'other.office',
    'PATCH',
    '/users/crew3/blocked',
    { blocked: true },
    404,
    'NOT_FOUND',
  ],
  [
    'a new password for another company’s account',
    'other.office',
    'POST',
    '/users/crew3/password',
    {},
    404,
    'NOT_FOUND',
  ],
  [
    'to demote the last administrator',
    'other.office',
    'PATCH',
    '/users/other.office',
    { name: 'Ewa', role: 'EMPLOYEE' },
    409,
    'LAST_ADMIN',
  ],
  [
    'to block an administrator',
    'office',
    'PATCH',
    '/users/office2/blocked',
    { blocked: true },
    409,
    'ADMIN_BLOCK_PROTECTED',
  ],
])('refuses %s', async (_, login, method, path, body, status, code) => {
  const client = await TestClient.signedIn(server.address, login);
  // The lookbehind keeps `/users/` and replaces only the login after it, so `/users/crew3/blocked`
  // gets the id of `crew3`. Paths without an account, such as `/company`, stay as they are.
  const answer = await client.send(method, path.replace(/(?<=\/users\/)[\w.]+/, userId), body);
  expect([answer.status, answer.body.code]).toEqual([status, code]);
});

it('ends the session of a blocked user, and requires a new password after a reset', async () => {
  const crew = await TestClient.signedIn(server.address, 'crew5');
  const account = `/users/${userId('crew5')}`;
  await office.send('PATCH', `${account}/blocked`, { blocked: true });
  // This client signed in before the account was blocked, so the 401 shows that an existing
  // session ends too.
  expect((await crew.get('/projects')).status).toBe(401);
  await office.send('PATCH', `${account}/blocked`, { blocked: false });
  await office.send('POST', `${account}/password`, { password: 'handed over on paper' });
  const { user } = await crew.signIn('crew5', 'handed over on paper');
  expect(user.mustChangePassword).toBe(true);
});

it('accepts the consent of a drive’s owner once, and only from the administrator who requested it', async () => {
  const { body } = await office.send('POST', '/storage/photo/google-drive/connect/start', {});
  const consent = { code: 'allowed', state: body.state };
  const complete = (client: TestClient) =>
    client.send('POST', '/storage/photo/google-drive/connect/complete', consent);
  const colleague = await TestClient.signedIn(server.address, 'office2');
  // The colleague's attempt must not use up the state, because the right administrator succeeds
  // with it right afterwards. The third attempt fails since the state has been used by then.
  expect((await complete(colleague)).body).toEqual({ code: 'PHOTO_DRIVE_STATE_INVALID' });
  expect((await complete(office)).status).toBe(200);
  expect((await complete(office)).body).toEqual({ code: 'PHOTO_DRIVE_STATE_INVALID' });
});

function userId(login: string): string {
  return [...server.store.records.users.values()].find((user) => user.login === login)?.id ?? '';
}
