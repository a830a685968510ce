/*
 * Uploads a sample plan and takes its analysis through a chain of decisions. Each accepted
 * decision returns a new analysis, whose revision and hash the next one must name. A refused
 * decision leaves the analysis as it was, so several attempts can be made on the third one.
 * Cancelling comes last because it ends the session for further decisions.
 */
import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { PartialPdfAnalysis } from '../../src/core/contracts/projectImports.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

let server: StartedServer;
let office: TestClient;
beforeAll(async () => {
  server = await startServer({ forTests: true });
  office = await TestClient.signedIn(server.address, 'office');
});
afterAll(() => server.close());

it('analyses a partly drawn plan, and refuses stale or invalid decisions on it', async () => {
  const plan = new Blob([readFileSync('samples/Entwurf-Ahornhof.pdf')]);
  const headers = { 'Content-Type': 'application/pdf', 'X-Import-Filename': 'Entwurf%20Ahornhof.pdf' };
  const uploaded = await office.send('POST', '/project-imports/pdf/preview', plan, headers);
  const first = PartialPdfAnalysis.parse(uploaded.body);
  const path = `/project-imports/${first.sessionId}`;
  // Revision and hash come from the analysis passed in, so passing an older one produces a stale
  // decision.
  const decide = (request: string, { reviewRevision, modelHash }: PartialPdfAnalysis, decision: object) =>
    office.send('POST', `${path}/${request}`, {
      ...{ expectedRevision: reviewRevision, expectedHash: modelHash },
      ...decision,
    });

  const correction = { connectionId: 'm1-kvz', decision: 'CORRECT', targetId: 'kvz-301', cableId: 'vk-301' };
  const second = PartialPdfAnalysis.parse((await decide('recognition-review', first, correction)).body);
  expect(second.connections[1]).toMatchObject({ targetId: 'kvz-301', reviewStatus: 'CONFIRMED' });
  // Reading the session again proves that the decision was stored and not just returned.
  expect((await office.get(path)).body).toEqual(second);

  const rejection = { nodeId: 'pop', decision: 'REJECT' };
  // The first analysis is outdated once the second exists, and both kinds of decision have to
  // notice it.
  for (const [request, decision] of [
    ['recognition-review', correction],
    ['pop-review', rejection],
  ] as const) {
    const refusal = await decide(request, first, decision);
    expect([refusal.status, refusal.body.code]).toEqual([409, 'REVIEW_REVISION_STALE']);
  }
  const third = PartialPdfAnalysis.parse((await decide('pop-review', second, rejection)).body);
  expect(third.popNodes[0]?.reviewStatus).toBe('REJECTED');
  const link = { nodeId: 'pop', decision: 'LINK_REFERENCE', referenceId: 'reserve' };
  expect((await decide('pop-review', third, link)).body.code).toBe('INVALID_POP_REFERENCE');
  const backwards = { ...correction, targetId: 'pop' };
  expect((await decide('recognition-review', third, backwards)).body.code).toBe(
    'REVERSED_CONNECTION_ORIENTATION',
  );
  // The decision itself is missing, so the input is invalid although revision and hash are
  // current.
  expect((await decide('recognition-review', third, { connectionId: 'm1-kvz' })).status).toBe(422);

  await office.send('POST', `${path}/cancel`, {});
  // The third analysis was still current before the cancellation, so only that can make it stale.
  expect((await decide('recognition-review', third, correction)).body.code).toBe('REVIEW_REVISION_STALE');
});
