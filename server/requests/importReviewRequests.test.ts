/*
 * Exercises the review of a completely read plan over HTTP. The server is shared, but the sample
 * plan is uploaded again before each test, so each starts with an import without decisions.
 * `decide` sends the revision and hash of `session` and replaces `session` after each success, so
 * that consecutive decisions follow on from each other. Passing an older session imitates a screen
 * that is out of date.
 */
import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { ImportSession, type ReviewAction } from '../../src/core/contracts/projectImports.ts';
import { found } from '../Refusal.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

/**
 * The path is relative to the working directory, so the tests must be started from the folder that
 * contains `samples`.
 */
const plan = readFileSync('samples/Faserkonzept-Erlenhof.pdf');
let server: StartedServer;
let office: TestClient;
let session: ImportSession;
beforeAll(async () => {
  server = await startServer({ forTests: true });
  office = await TestClient.signedIn(server.address, 'office');
});
afterAll(() => server.close());
beforeEach(async () => {
  const headers = { 'Content-Type': 'application/pdf', 'X-Import-Filename': 'Erlenhof.pdf' };
  const uploaded = await office.send('POST', '/project-imports/pdf/preview', new Blob([plan]), headers);
  session = ImportSession.parse(uploaded.body);
});

/** Sends a decision that is based on the latest session, or on the given one. */
async function decide(action: ReviewAction, from = session) {
  const answer = await office.send('POST', `/project-imports/${from.sessionId}/review`, {
    expectedReviewRevision: from.reviewSummary?.reviewRevision,
    expectedModelHash: from.normalizedModelHash,
    action,
  });
  // After a refusal the session stays as it was, so the next decision builds on the last accepted
  // state.
  if (answer.status === 200) session = ImportSession.parse(answer.body);
  return answer;
}

const asReserve: ReviewAction = {
  type: 'RESOLVE_EVS_CONFLICT_AS_OWNER_RESERVE',
  cableDesignation: 'HK 71',
  tubeNumber: 8,
  referenceEvsNumber: 15,
};
const address: ReviewAction = {
  type: 'UPDATE_SCHACHT_ADDRESS',
  schachtNumber: 'S-702',
  address: 'Erlenweg 21',
};

it('shows each finding and each group of the sample plan with its region on a page', () => {
  const { items, derivedGroups, counts } = session.reviewSummary ?? {};
  expect(counts).toEqual({
    redOpen: 2,
    yellowOpen: 2,
    yellowAccepted: 1,
    resolvedCount: 1,
    derivedGroupsPending: 3,
  });
  const places = [...(items ?? []), ...(derivedGroups ?? [])];
  expect(places.map(({ page, region }) => page !== undefined && region !== undefined)).not.toContain(false);
  expect(derivedGroups?.map(({ itemCount }) => itemCount > 0)).toEqual([true, true, true]);
});

it('allows accepting the result once all conflicts are resolved and all groups accepted', async () => {
  const early = await decide({ type: 'ACCEPT_DERIVED_GROUP', group: 'DERIVED_EVS_SEQUENCE' });
  expect(early).toMatchObject({ status: 409, body: { code: 'GROUP_HAS_CONFLICTS' } });

  await decide({ type: 'ACCEPT_DERIVED_GROUP', group: 'ALL_SAFE_DERIVED' });
  // Accepting all safe groups leaves out the one with the open conflict, so one of three is still
  // pending. The same action takes it in further down, once the conflict is resolved.
  expect(session.reviewSummary?.counts.derivedGroupsPending).toBe(1);
  expect(session.reviewSummary?.canAcceptAllDerived).toBe(false);
  await decide(asReserve);
  await decide({ type: 'ACCEPT_DERIVED_GROUP', group: 'ALL_SAFE_DERIVED' });
  await decide({ type: 'UPDATE_CABLE_COLOR', cableDesignation: 'VK 711', color: 'GREEN' });
  await decide(address);
  await decide({ type: 'ACCEPT_ALL_WARNINGS' });

  // Three single decisions raise `resolvedCount` from 1 to 4 and clear both red findings and one
  // yellow. Accepting the warnings moves the other yellow one, so `yellowAccepted` goes from 1 to
  // 2.
  expect(session.reviewSummary).toMatchObject({
    canAcceptResult: true,
    counts: { redOpen: 0, yellowOpen: 0, yellowAccepted: 2, resolvedCount: 4, derivedGroupsPending: 0 },
  });
  expect(session.errors).toEqual([]);
  expect(session.previewModel?.muffes.map(({ schachtAddress }) => schachtAddress)).toContain(
    'Erlenweg 21, Musterstadt',
  );
});

it('refuses a stale decision, and any decision once the project exists', async () => {
  const before = session;
  await decide(address);
  const stale = { status: 409, body: { code: 'REVIEW_REVISION_STALE' } };
  // The address decision has changed the revision, so the earlier session no longer matches,
  // although the two decisions concern different things.
  expect(await decide(asReserve, before)).toMatchObject(stale);
  const draft = found(server.store.records.imports.get(session.sessionId));
  // Set directly in the store, which spares the test a complete review and approval. The session
  // sent is up to date here, so the refusal comes from the status alone, with the same code as a
  // stale decision.
  draft.status = 'APPLIED';
  expect(await decide(asReserve)).toMatchObject(stale);
  // A decision changes what was approved, so the approval must end.
  draft.status = 'APPROVED';
  // This decision was refused twice above, so it is still open and can succeed now.
  await decide(asReserve);
  expect(session.status).toBe('REVIEW');
});

it('serves the original PDF for display, and forbids browsers to guess its type', async () => {
  const { status, headers, body } = await office.get(`/project-imports/${session.sessionId}/source-pdf`);
  expect(status).toBe(200);
  // The file must come back byte for byte.
  expect(body.equals(plan)).toBe(true);
  expect(headers.get('Content-Type')).toBe('application/pdf');
  expect(headers.get('Content-Disposition')).toMatch(/^inline/);
  expect(headers.get('X-Content-Type-Options')).toBe('nosniff');
});
