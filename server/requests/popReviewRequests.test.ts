/*
 * Follows the review of the POP that an import adds when the workbook has no rows for it. The
 * tests share one server, but each adds an import of its own. Decisions are sent through review,
 * which first reads the import and returns its current revision and hash with the decision. A
 * series of decisions therefore stays up to date, and a test has to replace these values to send
 * an outdated one.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ImportSession } from '../../src/core/contracts/projectImports.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { addImport } from '../project-imports/changeImport.ts';
import { toWorkbook } from '../project-imports/samples/Concept.ts';
import { soundConcept } from '../project-imports/samples/soundConcept.ts';
import type { ImportRecord } from '../records/projectImports.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

let server: StartedServer;
let office: TestClient;
beforeAll(async () => {
  server = await startServer({ forTests: true });
  office = await TestClient.signedIn(server.address, 'office');
});
afterAll(() => server.close());

/** Imports the valid concept without its POP rows. */
function addWithoutPop(): ImportRecord {
  // The import is added straight to the records and not by an upload. The tests get the server's
  // own record this way, so they can set its status and look at its changes.
  const { store } = server;
  const user = findDemoRecord(store.records.users, 'login', 'office');
  return addImport(
    store.records,
    user.companyId,
    store.changeBy(user),
    toWorkbook({ ...soundConcept, PoP: [] }),
  );
}

async function read({ id }: ImportRecord): Promise<ImportSession> {
  return ImportSession.parse((await office.get(`/project-imports/${id}`)).body);
}

/** Sends a decision that is based on the import's current state. */
async function review(draft: ImportRecord, decision: string, members: object = {}) {
  // The state is read again for each decision, because an accepted one raises the revision. The
  // members are spread last below, so they can replace the revision, the hash or the node.
  const { sourceMetadata, normalizedModelHash, previewModel } = await read(draft);
  return office.send('POST', `/project-imports/${draft.id}/pop-review`, {
    expectedRevision: sourceMetadata.popReviewRevision,
    expectedHash: normalizedModelHash,
    nodeId: previewModel?.pops[0]?.key,
    decision,
    ...members,
  });
}

const named = { designation: 'PoP Lindenhof', address: 'Bahnhofstraße 1', physicalType: 'MFG' };

it('creates the POP that a workbook lacks, and requires its details, cables and EVS to be confirmed', async () => {
  const draft = addWithoutPop();
  const asked = async () =>
    (await read(draft)).errors.filter(({ code }) => code === 'POP_REVIEW_RECONFIRM_REQUIRED').length;
  const cable = { cableKey: 'cable:K-1' };
  expect(await asked()).toBe(3);
  expect((await review(draft, 'CONFIRM_EVS', { evsKey: 'evs:E-1' })).body.code).toBe('INVALID_POP_EVS');

  const confirmed = ImportSession.parse((await review(draft, 'CONFIRM', named)).body);
  expect(confirmed.previewModel?.pops).toMatchObject([{ ...named, recognitionStatus: 'ADMIN_CONFIRMED' }]);
  // Confirming the details of the POP isn't enough. The cable is accepted only after the reference
  // pop:P-1 has been linked to the POP in the next step.
  expect((await review(draft, 'CONFIRM_CABLE', cable)).body.code).toBe('INVALID_POP_CABLE');
  expect((await review(draft, 'LINK_REFERENCE', { referenceKey: 'pop:P-1' })).status).toBe(200);
  // The details are confirmed by now. What is left are the cables K-1 and K-5 and the EVS E-1 and
  // E-2, which the loops confirm.
  expect(await asked()).toBe(4);
  // The decisions are sent one after another, since each needs the revision that the one before
  // has produced.
  for (const cableKey of ['cable:K-1', 'cable:K-5']) await review(draft, 'CONFIRM_CABLE', { cableKey });
  for (const evsKey of ['evs:E-1', 'evs:E-2']) await review(draft, 'CONFIRM_EVS', { evsKey });
  // Revision 6 stands for the six accepted decisions: the details, the reference, two cables and
  // two EVS. The two refused decisions don't count.
  expect(await read(draft)).toMatchObject({
    errors: [],
    summary: { valid: true },
    sourceMetadata: { popReviewRevision: 6, reviewedAutoPopCableKeys: ['cable:K-1', 'cable:K-5'] },
  });

  // A rejection takes back the confirmation of the POP and of its cables and EVS, but keeps the
  // designation that was entered. Afterwards, a cable can't be confirmed until the POP has been
  // reviewed again.
  await review(draft, 'REJECT');
  const rejected = await read(draft);
  expect(rejected.previewModel?.pops).toMatchObject([
    { designation: 'PoP Lindenhof', recognitionStatus: 'AUTO_CREATED_REVIEW_REQUIRED' },
  ]);
  expect(rejected.sourceMetadata).toMatchObject({ reviewedAutoPopCableKeys: [], reviewedAutoPopEvsKeys: [] });
  expect((await review(draft, 'CONFIRM_CABLE', cable)).body.code).toBe('INVALID_POP_CABLE');
});

// The members replace parts of a body that is otherwise valid, so each case fails for a single
// reason. A designation that consists of a space is refused as well.
it.each<[code: string, decision: string, members: object]>([
  ['INVALID_POP_REVIEW', 'CONFIRM', { ...named, designation: ' ' }],
  ['INVALID_POP_REVIEW', 'REJECT', { nodeId: 'pop:P-9' }],
  ['INVALID_POP_REFERENCE', 'LINK_REFERENCE', { referenceKey: 'pop:P-9' }],
  ['REVIEW_REVISION_STALE', 'REJECT', { expectedRevision: 7 }],
  ['REVIEW_REVISION_STALE', 'REJECT', { expectedHash: 'old' }],
])('refuses a decision that doesn’t fit the import with %s', async (code, decision, members) => {
  const draft = addWithoutPop();
  expect((await review(draft, decision, members)).body.code).toBe(code);
  // The draft is the server's own record, so this shows that a refused decision leaves no entry in
  // it.
  expect(draft.changes).toEqual([]);
});

it('withdraws the approval after another decision, and refuses decisions on a closed import', async () => {
  const draft = addWithoutPop();
  // The status is set on the record itself, here and in the loop, so that the test needs no
  // requests to approve, apply or cancel the import.
  draft.status = 'APPROVED';
  expect((await review(draft, 'CONFIRM', named)).body.status).toBe('REVIEW');
  for (const status of ['APPLIED', 'CANCELLED'] as const) {
    draft.status = status;
    // The revision and the hash are current, because review has just read them, so the refusal is
    // due to the status.
    expect((await review(draft, 'REJECT')).status).toBe(409);
  }
});
