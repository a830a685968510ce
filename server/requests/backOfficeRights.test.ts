/*
 * Checks who is refused the requests of the back office: employees get 403, and an administrator
 * of another company gets 404. Most paths come from the request lists themselves, and `send` fills
 * in ids from the company of the demo project. One server serves all cases, which is enough
 * because each request is expected to be refused.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';
import { cloudRequests } from './cloudRequests.ts';
import { periodReportRequests } from './periodReportRequests.ts';
import { trashRequests } from './trashRequests.ts';

let server: StartedServer;
let employee: TestClient;
/** An administrator of another company. */
let stranger: TestClient;
beforeAll(async () => {
  server = await startServer({ forTests: true });
  employee = await TestClient.signedIn(server.address, 'crew1');
  stranger = await TestClient.signedIn(server.address, 'other.office');
  const { companyId } = findDemoRecord(server.store.records.users, 'login', 'other.office');
  const { cloud } = found(server.store.records.companies.get(companyId));
  // With the cloud enabled in the stranger's own company, a 404 below can't be put down to a cloud
  // that is switched off.
  cloud.settings = { ...cloud.settings, provider: 'LOCAL_VPS', enabled: true };
});
afterAll(() => server.close());

/** Requests that only administrators may send. Whole lists are included, so that no request is forgotten. */
const requests: [method: string, path: string, body: object][] = [
  ...[...cloudRequests, ...periodReportRequests, ...trashRequests].map(
    ({ method, path }): [string, string, object] => [method, path, {}],
  ),
  ['PATCH', '/materials/drums/:drumId', { version: 0, status: 'RETURNED' }],
  ['DELETE', '/materials/drums/:drumId', {}],
  ['DELETE', '/materials/cassettes/receipts/:receiptId', {}],
];

// Most bodies are empty, yet the answer must be 403, so the role has to be checked before the
// body.
it.each(requests)('refuses %s %s to employees', async (method, path, body) => {
  const answer = await send(employee, method, path, body);
  expect([answer.status, answer.body.code]).toEqual([403, 'FORBIDDEN']);
});

// Requests without an id in their path concern the user's own company.
it.each(requests.filter(([, path]) => path.includes(':')))(
  'answers %s %s from another company with 404',
  async (method, path, body) => {
    const answer = await send(stranger, method, path, body);
    expect([answer.status, answer.body.code]).toEqual([404, 'NOT_FOUND']);
  },
);

function send(client: TestClient, method: string, path: string, body: object) {
  const { records } = server.store;
  const project = findDemoRecord(records.projects, 'name', 'Auenviertel');
  const company = found(records.companies.get(project.companyId));
  // The keys are the parameter names used in the paths. The ids belong to the demo company whoever
  // sends the request, so for the stranger they are foreign.
  const ids: Record<string, string | undefined> = {
    projectId: project.id,
    drumId: findDemoRecord(company.drums, 'drumNumber', 'DR-96-01').id,
    receiptId: [...company.cassetteReceipts.keys()][0],
    jobId: company.cloud.jobs[0]?.id,
  };
  // Turns `/materials/drums/:drumId` into a path with the id of drum DR-96-01. A parameter without
  // an id here makes `found` throw, so a new route can't be tested by accident with an unfilled
  // path.
  const address = path.replace(/:(\w+)/g, (_, name: string) => found(ids[name]));
  return client.send(method, address, method === 'GET' ? undefined : body);
}
