/*
 * Tests the project audit over HTTP, on a demo site that starts anew for each test with a draft
 * already put through `importAll`. The batch tests hand the checkpoint of one answer to the next
 * step, so the order of their calls matters. The other tests read the summary, the inventory and
 * the findings. Server and tests share the same records in memory, so a test can look into
 * `site.project` or replace the topology of `draft` and see the effect in the next answer.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import {
  AuditBatch,
  AuditFindingPage,
  AuditSummary,
  InventoryPage,
} from '../../src/core/contracts/projectAudit.ts';
import type { TopologyItem } from '../../src/core/contracts/recognition.ts';
import { addTestDraft, type TestDraft } from '../document-imports/addTestDraft.ts';
import { importAll } from '../document-imports/importAll.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import type { ApplicationRecord } from '../records/documents.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
let draft: TestDraft;
let application: ApplicationRecord;
beforeEach(async () => {
  site = await startDemoSite('Erlengrund');
  office = await site.signIn('office');
  const { store } = site.server;
  const change = store.changeBy(findDemoRecord(store.records.users, 'login', 'office'));
  draft = addTestDraft(site.project, change);
  application = importAll(site.project, draft, change);
});
afterEach(() => site.server.close());

const reason = 'Geprüft';

/**
 * Parses the answer with the contract, so an answer of another shape fails here and not in a later
 * expectation. Without an argument, the batch covers the whole project.
 */
async function prepare(scope: object = { kind: 'Project' }): Promise<AuditBatch> {
  const body = { applicationId: application.id, scope, reason };
  return AuditBatch.parse((await office('POST', '/project-audit/batches', body)).body);
}

/**
 * Returns the raw answer, since some tests expect a refusal. The checkpoint is that of the batch
 * passed in, so passing an older batch repeats an older step.
 */
const step = ({ batchId, checkpoint }: AuditBatch, action = 'APPLY_NEXT') =>
  office('POST', `/project-audit/batches/${batchId}/step`, { checkpoint, action });

it('proposes the splices of an import one owner at a time, and each splice only once', async () => {
  const batch = await prepare();
  // The import has two owners, hence `total` 2. The Muffe has 3 candidates and the Pop 1, so
  // `created` is 3 after the first step and 4 after the second.
  const next = { ownerType: 'Muffe', candidates: 3, review: 0, unresolved: 0 };
  expect(batch).toMatchObject({ status: 'READY', cursor: 0, total: 2, stale: false, next });
  // Preparing a batch must not create plans yet; that is left to the steps.
  expect(site.project.plans.size).toBe(0);
  const second = AuditBatch.parse((await step(batch)).body);
  expect(second).toMatchObject({ cursor: 1, created: 3, next: { ownerType: 'Pop', candidates: 1 } });
  // Repeats the step as after a lost answer: it counts only once, and the batch shows the progress.
  expect((await step(batch)).body.code).toBe('STALE_WRITE');
  expect((await office('GET', `/project-audit/batches/${batch.batchId}`)).body).toEqual(second);
  expect((await step(second)).body).toMatchObject({ status: 'COMPLETED', cursor: 2, created: 4, next: null });
  expect(site.project.proposals.size).toBe(4);

  // A second batch over the same import meets the four proposals from above, so it creates none
  // and counts all 4 as reused.
  const again = await prepare();
  // The inner step runs first, and its answer gives the outer step its checkpoint.
  await step(AuditBatch.parse((await step(again)).body));
  const done = (await office('GET', `/project-audit/batches/${again.batchId}`)).body;
  expect(done).toMatchObject({ status: 'COMPLETED', created: 0, reused: 4 });
});

it('refuses the next step of a batch if its outcome has changed, but lets the user cancel the batch', async () => {
  const [muffeId] = site.project.muffen.keys();
  const batch = await prepare({ kind: 'Muffe', id: muffeId });
  expect(batch.total).toBe(1);
  // Both batches are prepared before either takes a step. The step of this one then changes the
  // project, which is enough to make the first batch stale.
  const other = await prepare({ kind: 'Kvz', id: [...site.project.kvz.keys()][0] });
  await step(other);
  const stale = AuditBatch.parse((await office('GET', `/project-audit/batches/${batch.batchId}`)).body);
  expect(stale.stale).toBe(true);
  // The checkpoint was read just now, so it is the changed outcome that gets the step refused.
  // `CANCEL` is accepted with the same checkpoint.
  expect((await step(stale)).body.code).toBe('STALE_WRITE');
  expect((await step(stale, 'CANCEL')).body).toMatchObject({ status: 'CANCELLED', created: 0, stale: false });
});

it('counts the objects of a project, and lists each with its cables and proposals', async () => {
  // One step handles just the Muffe, whose 3 proposals appear below as 2 of kind `PAIR` and 1 of
  // kind `RESERVE`.
  await step(await prepare());
  const summary = AuditSummary.parse((await office('GET', '/project-audit/summary')).body);
  expect(summary).toMatchObject({
    inventory: { Schacht: 1, CableConnection: 2 },
    physical: { total: 2, unknownEndCables: 0 },
    uniqueCandidatePairs: 2,
    evsPositions: { unknown: 6 },
    assignments: [{ status: 'DRAFT', total: 0 }],
  });
  const read = async (query: string) =>
    InventoryPage.parse((await office('GET', `/project-audit/inventory?${query}`)).body).items;
  expect(await read('kind=Muffe&search=s40')).toMatchObject([
    {
      cables: { length: 2 },
      proposals: [
        { proposalKind: 'PAIR', _count: 2 },
        { proposalKind: 'RESERVE', _count: 1 },
      ],
    },
  ]);
  expect((await read('kind=Muffe&search=x')).length).toBe(0);
  expect(await read('kind=Evs')).toMatchObject([
    { evsAudit: { numberVerified: true, positionsVerified: 0 } },
  ]);
});

it('separates conflicts, missing connections and open reviews, and omits decided ones', async () => {
  const source = { rawText: 'a', pageNumber: 1, rectangle: { x: 0, y: 0, width: 0.1, height: 0.1 } };
  const fields = { cableDesignation: 'HK 9' };
  // The changes are spread last and override the defaults. Without changes, an item is a cable
  // termination in review that names no owner.
  const item = (key: string, changes: Partial<TopologyItem>): TopologyItem => ({
    ...{ id: application.id, key, version: 0, type: 'CABLE_TERMINATION', status: 'NEW', category: 'REVIEW' },
    ...{ fields, sources: [source], ...changes },
  });
  // Each list below gets one item: 'a' is the conflict, 'b' is missing its owner, and 'c' names
  // one and is open. The rejected 'd' must appear in none.
  draft.analysis.topology = [
    item('a', {
      ...{ type: 'SOURCE_CONTRADICTION', category: 'CONFLICT' },
      fields: { ...fields, textValue: '96F', graphicValue: '48F' },
      sources: [source, { ...source, rawText: 'b', pageNumber: 2 }],
    }),
    item('b', {}),
    item('c', { fields: { ...fields, ownerKey: 'M9' } }),
    item('d', { status: 'REJECTED' }),
  ];
  const read = async (kind: string) => {
    const query = `jobId=${application.analysisId}&kind=${kind}`;
    return AuditFindingPage.parse((await office('GET', `/project-audit/findings?${query}`)).body).items;
  };
  // Arrays must also agree in length here, so the three expectations prove that no other item
  // slips into a list. The second value has to point to the second source, on page 2.
  expect(await read('conflicts')).toMatchObject([
    {
      priority: 'BLOCKER',
      conflictEvidence: { valueA: { value: '96F' }, valueB: { value: '48F', source: { pageNumber: 2 } } },
    },
  ]);
  expect(await read('missing')).toMatchObject([{ missing: ['PHYSICAL_END_CONTEXT', 'ADMIN_CONFIRMATION'] }]);
  expect(await read('open')).toMatchObject([{ evidenceClass: 'PHYSICAL_CONNECTION' }]);
});
