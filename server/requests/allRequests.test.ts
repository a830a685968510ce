/*
 * Checks a running demo server mainly from two sides: the office account gets valid answers about
 * a project, and an employee is refused the requests in the second table. All tests share one
 * server, one project and two clients. Vitest builds both tables before beforeAll has run, so
 * paths contain names in braces and expected totals are functions, and both are resolved inside
 * each test. The server's store can be read directly, which lets most expected totals be counted
 * from its records.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { z } from 'zod';
import { Microduct, MicroductBundle } from '../../src/core/contracts/bundles.ts';
import { CableAllocations, CableConnectionWithDrum, CableTube } from '../../src/core/contracts/cables.ts';
import { EvsOccupancy } from '../../src/core/contracts/documentPlanning.ts';
import { SourceDocument } from '../../src/core/contracts/documents.ts';
import { pageOf, UserRef } from '../../src/core/contracts/fields.ts';
import { HistoryPage } from '../../src/core/contracts/history.ts';
import { KvzCommentPage, KvzDetail, KvzPage } from '../../src/core/contracts/kvz.ts';
import { MaterialsSummary } from '../../src/core/contracts/materials.ts';
import { Muffe, MuffeCableWork, MuffeComment, MuffeDetail } from '../../src/core/contracts/muffe.ts';
import { WorkPackage } from '../../src/core/contracts/offlinePackage.ts';
import { Evs, PopCommentPage, PopDetail } from '../../src/core/contracts/pops.ts';
import { AuditSummary, InventoryPage } from '../../src/core/contracts/projectAudit.ts';
import { ImportWarning, ProjectMemberPage, ProjectSummary } from '../../src/core/contracts/projects.ts';
import { Schacht } from '../../src/core/contracts/schacht.ts';
import { EvsDetail } from '../../src/core/contracts/splicePlans.ts';
import { SpliceTaskPage } from '../../src/core/contracts/spliceTasks.ts';
import { PhotoContext, ServerPhotoPage } from '../../src/core/contracts/workPhotos.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { cablesAt } from '../records/cablesAt.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

let server: StartedServer;
let project: ProjectRecord;
let office: TestClient;
let crew: TestClient;
// The order matters: the project comes from the store of the started server, and both clients sign
// in at its address. Until this has run, the four variables are undefined, so a table row may use
// them only inside a function.
beforeAll(async () => {
  server = await startServer();
  project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  office = await TestClient.signedIn(server.address, 'office');
  crew = await TestClient.signedIn(server.address, 'crew1');
});
afterAll(() => server.close());

/** The objects whose names appear in braces in the paths below. */
function findNamed() {
  // The keys must match the names in braces. A path with a new name needs an entry here, otherwise
  // withIds fills in a random id and the request misses its object. The same records are passed to
  // the functions that calculate expected totals.
  return {
    kvz: findDemoRecord(project.kvz, 'number', 'KVz 1'),
    schacht: findDemoRecord(project.schachts, 'number', 'S1'),
    muffe: findDemoRecord(project.muffen, 'designation', 'M1'),
    pop: findDemoRecord(project.pops, 'designation', 'PoP Aue'),
    evs: findDemoRecord(project.evs, 'number', 1),
    cable: findDemoRecord(project.cables, 'cableDesignation', 'HK 1 Bahnhofstraße'),
    bundle: findDemoRecord(project.bundles, 'designation', 'MRV 14 Aue'),
  };
}

/** Replaces each name in braces with the id of that object, or with a random id if there is no such object. */
function withIds(path: string): string {
  const named = new Map(Object.entries(findNamed()));
  // The callback runs for each match, so a path with {x} twice gets two different ids. In
  // /kvz/{kvz} the name is found and becomes the id of KVz 1, while {x} has no entry in the map
  // and becomes a new UUID.
  return path.replace(/\{(\w+)\}/g, (_, name) => named.get(name)?.id ?? randomUUID());
}

/**
 * Scans the records themselves, without the server's search or paging, so the expected total
 * doesn't depend on the request being tested.
 */
function count<Thing>(things: ReadonlyMap<string, Thing>, isMeant: (thing: Thing) => boolean): number {
  return [...things.values()].filter(isMeant).length;
}

/**
 * Returns a condition for count: isAt(kvz) accepts the comments or photos whose objectId is the id
 * of that KVz.
 */
function isAt({ id }: { readonly id: string }) {
  return ({ objectId }: { readonly objectId: string }) => objectId === id;
}

/**
 * Only approved plans count as a source of splice tasks, so assignments of plans in another status
 * are left out of the expected total.
 */
function countPlannedSplices(): number {
  const approved = [...project.plans.values()].filter(({ status }) => status === 'APPROVED');
  return approved.flatMap(({ assignments }) => assignments).length;
}

/**
 * The history of an object also covers the cables that cablesAt finds there, so activity on one of
 * these cables counts too. Each entry counts once, even if an id appears twice in the list.
 */
function countHistory({ id }: { readonly id: string }): number {
  const ids = [id, ...cablesAt(project, id).map((cable) => cable.id)];
  return project.activity.filter(({ objectId }) => ids.includes(objectId)).length;
}

// Each row has a path below the project, a contract for the body and, if the answer has a total, a
// function that calculates it. Without a total the contract can check the size itself, as with
// exactly 2 import warnings or at least 20 people. Literal totals such as 1 or 2 rely on the demo
// data and have to change with it.
describe('returns a valid answer to', () => {
  it.each<[path: string, contract: z.ZodType, total?: (named: ReturnType<typeof findNamed>) => number]>([
    [
      '/summary',
      ProjectSummary,
      () => project.kvz.size + count(project.muffen, ({ isHouseDistribution }) => isHouseDistribution),
    ],
    [
      '/members',
      ProjectMemberPage,
      () =>
        count(
          server.store.records.users,
          ({ companyId, role }) => companyId === project.companyId && role === 'EMPLOYEE',
        ),
    ],
    ['/import-warnings?kvzNumber=KVz%201', z.object({ warnings: z.array(ImportWarning).length(2) })],
    ['/work/remaining', WorkPackage],
    ['/work/people', z.array(UserRef).min(20)],
    [
      '/kvz?search=gartenstraße%202',
      KvzPage,
      () => count(project.kvz, ({ address }) => address?.startsWith('Gartenstraße 2') ?? false),
    ],
    ['/kvz/{kvz}', KvzDetail],
    ['/kvz/{kvz}/comments', KvzCommentPage, ({ kvz }) => count(project.comments, isAt(kvz))],
    ['/schachts?sort=address&order=desc', pageOf(Schacht), () => project.schachts.size],
    ['/schachts/{schacht}', Schacht],
    [
      '/muffen?search=auenstraße',
      pageOf(Muffe),
      ({ schacht }) => count(project.muffen, ({ schachtId }) => schachtId === schacht.id),
    ],
    ['/muffen/{muffe}', MuffeDetail],
    ['/muffen/{muffe}/works', pageOf(MuffeCableWork), ({ muffe }) => muffe.works.length],
    ['/muffen/{muffe}/comments', pageOf(MuffeComment), ({ muffe }) => count(project.comments, isAt(muffe))],
    ['/pops?search=mfg%20süd', pageOf(PopDetail), () => 1],
    ['/pops/{pop}', PopDetail],
    [
      '/pops/{pop}/evs?usedOnly=false',
      pageOf(Evs),
      ({ pop }) => count(project.evs, ({ popId }) => popId === pop.id),
    ],
    ['/pops/{pop}/evs?usedOnly=true', pageOf(Evs), () => 2],
    ['/pops/{pop}/evs/{evs}', EvsDetail],
    ['/pops/{pop}/cables', pageOf(CableConnectionWithDrum), ({ pop }) => cablesAt(project, pop.id).length],
    ['/pops/{pop}/comments', PopCommentPage, ({ pop }) => count(project.comments, isAt(pop))],
    [
      '/cables?muffeId={muffe}',
      pageOf(CableConnectionWithDrum),
      ({ muffe }) => cablesAt(project, muffe.id).length,
    ],
    ['/cables/{cable}', CableConnectionWithDrum],
    ['/cables/{cable}/tubes', pageOf(CableTube), ({ cable }) => cable.tubeIds.length],
    ['/cables/{cable}/allocations', CableAllocations],
    ['/bundles?kvzId={kvz}', pageOf(MicroductBundle), () => 1],
    ['/bundles/{bundle}', MicroductBundle],
    ['/bundles/{bundle}/ducts', pageOf(Microduct), ({ bundle }) => bundle.ducts.length],
    ['/planning/tasks', SpliceTaskPage, countPlannedSplices],
    ['/planning/evs', pageOf(EvsOccupancy), () => project.evs.size],
    ['/project-audit/summary', AuditSummary],
    ['/project-audit/inventory?kind=Schacht', InventoryPage, () => project.schachts.size],
    ['/project-audit/inventory?kind=Muffe', InventoryPage, () => project.muffen.size],
    ['/project-audit/inventory?kind=Kvz', InventoryPage, () => project.kvz.size],
    ['/project-audit/inventory?kind=Pop', InventoryPage, () => project.pops.size],
    ['/project-audit/inventory?kind=CableConnection', InventoryPage, () => project.cables.size],
    ['/project-audit/inventory?kind=Evs', InventoryPage, () => project.evs.size],
    ['/history?kvzId={kvz}', HistoryPage, ({ kvz }) => countHistory(kvz)],
    ['/network-history?muffeId={muffe}', HistoryPage, ({ muffe }) => countHistory(muffe)],
    // The POP's history includes the proposals for its plan.
    ['/pops/{pop}/history', HistoryPage, ({ pop }) => countHistory(pop) + project.proposals.size],
    [
      '/object-search/Muffe?search=m3',
      z.object({ items: z.array(z.object({ label: z.string() })) }),
      () => 1,
    ],
    ['/source-documents', pageOf(SourceDocument), () => 0],
    ['/documents?page=1', pageOf(z.object({ title: z.string() })), () => 2],
    ['/documents/primary', z.object({ document: z.null() })],
    ['/work-photos/context/Muffe/{muffe}', PhotoContext],
    ['/work-photos/list/Kvz/{kvz}', ServerPhotoPage, ({ kvz }) => count(project.photos, isAt(kvz))],
  ])('%s', async (path, contract, total) => {
    const answer = await office.get(`/projects/${project.id}${withIds(path)}`);
    expect(answer.status).toBe(200);
    contract.parse(answer.body);
    // A row without a total function expects undefined, so it also fails if the answer does
    // contain a total. Otherwise the figure must match exactly: the total for
    // /cables/{cable}/tubes has to equal the number of the cable's tubeIds.
    expect(answer.body.total).toBe(total?.(findNamed()));
  });

  it('the request for the company’s stock', async () => {
    // The employee's client asks here, and the path names no project, so this request doesn't fit
    // the table above. A body that doesn't match the contract makes parse throw, which fails the
    // test.
    MaterialsSummary.parse((await crew.get('/materials/summary')).body);
  });
});

// P stands for the path of the project, and {x} for an id that belongs to no object. Since 403 is
// expected even for such an id, a request has to check the role before it looks up the object.
it.each([
  'POST /projects',
  'GET /users',
  'PATCH P',
  'GET P/members',
  'PUT P/members/{x}',
  'DELETE P/members/{x}',
  'GET P/import-warnings',
  'POST P/kvz',
  'PATCH P/kvz/{kvz}',
  'POST P/schachts',
  'POST P/schachts/{schacht}/muffen',
  'PATCH P/muffen/{muffe}',
  'POST P/muffen/{muffe}/connections',
  'PATCH P/connections/{cable}',
  'GET P/connections/{cable}/deletion-preview',
  'DELETE P/connections/{cable}',
  'POST P/connections/{cable}/transfer-to-pop',
  'POST P/pops',
  'POST P/pops/{pop}/evs',
  'POST P/pops/{pop}/cables',
  'POST P/source-documents',
  'POST P/cables',
  'PATCH P/cables/{cable}',
  'PATCH P/cables/{cable}/tubes/{x}',
  'POST P/cables/{cable}/topology/preview',
  'POST P/cables/{cable}/topology/stage',
  'GET P/technical-changes',
  'GET P/technical-changes/{x}',
  'POST P/technical-changes/{x}/preview',
  'POST P/technical-changes/{x}/apply',
  'POST P/technical-changes/{x}/cancel',
  'POST P/bundles',
  'POST P/bundles/{bundle}/locations',
  'DELETE P/bundles/{bundle}/locations/{x}',
  'POST P/planning/evs/{evs}/confirm-occupancy',
  'GET P/documents/{x}/import-draft',
  'POST P/documents/{x}/import-draft',
  'GET P/import-drafts/{x}/entries',
  'POST P/import-drafts/{x}/entries',
  'GET P/import-drafts/{x}/entries/{x}',
  'PATCH P/import-drafts/{x}/entries/{x}',
  'POST P/import-drafts/{x}/entries/{x}/compare',
  'POST P/import-drafts/{x}/entries/{x}/review',
  'GET P/documents/{x}/analyses',
  'POST P/documents/{x}/analyses',
  'GET P/analyses/{x}',
  'POST P/analyses/{x}/cancel',
  'POST P/analyses/{x}/complete',
  'GET P/analyses/{x}/entries',
  'GET P/analyses/{x}/evidence',
  'GET P/analyses/{x}/edges',
  'PATCH P/analyses/{x}/edges/{x}',
  'POST P/analyses/{x}/merge',
  'GET P/project-audit/summary',
  'GET P/project-audit/inventory',
  'GET P/project-audit/findings',
  'POST P/project-audit/batches',
  'GET P/project-audit/batches/{x}',
  'POST P/project-audit/batches/{x}/step',
  'GET P/planning/owners',
  'GET P/planning/sources',
  'GET P/planning/proposals',
  'POST P/planning/preview',
  'POST P/planning/generate',
  'POST P/planning/proposals/{x}/review',
  'POST P/project-audit/proposals/{x}/site-review',
  'GET P/documents/{x}/import-applications',
  'POST P/documents/{x}/import-applications',
  'GET P/import-applications/{x}',
  'PATCH P/import-applications/{x}/items',
  'POST P/import-applications/{x}/preview',
  'POST P/import-applications/{x}/apply',
  'GET P/analyses/{x}/topology',
  'GET P/analyses/{x}/topology/{x}',
  'PATCH P/analyses/{x}/topology/{x}',
])('refuses %s to employees', async (request) => {
  // 'PATCH P/kvz/{kvz}' splits at the space into method and path. Only a P at the start of the
  // path is replaced, so the path of 'POST /projects', which starts with a slash, stays as it is.
  // Each entry contains a space, so the empty defaults don't come into play.
  const [method = '', path = ''] = request.split(' ');
  // Requests other than GET send an empty object. The refusal has to come before the body is
  // validated, or a request with required fields would complain about those instead.
  const body = method === 'GET' ? undefined : {};
  const answer = await crew.send(method, withIds(path.replace(/^P/, `/projects/${project.id}`)), body);
  expect(answer).toMatchObject({ status: 403, body: { code: 'FORBIDDEN' } });
});
