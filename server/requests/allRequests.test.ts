import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { z } from 'zod';
import { Microduct, MicroductBundle } from '../../src/core/contracts/bundles.ts';
import { CableAllocations, CableConnectionWithDrum, CableTube } from '../../src/core/contracts/cables.ts';
import { pageOf, UserRef } from '../../src/core/contracts/fields.ts';
import { HistoryPage } from '../../src/core/contracts/history.ts';
import { KvzCommentPage, KvzDetail, KvzPage } from '../../src/core/contracts/kvz.ts';
import { Muffe, MuffeCableWork, MuffeComment, MuffeDetail } from '../../src/core/contracts/muffe.ts';
import { PackageDrum, WorkPackage } from '../../src/core/contracts/offlinePackage.ts';
import { Evs, PopCommentPage, PopDetail } from '../../src/core/contracts/pops.ts';
import { ImportWarning, ProjectMemberPage, ProjectSummary } from '../../src/core/contracts/projects.ts';
import { Schacht } from '../../src/core/contracts/schacht.ts';
import { EvsDetail } from '../../src/core/contracts/splicePlans.ts';
import { SpliceTaskPage } from '../../src/core/contracts/spliceTasks.ts';
import { PhotoContext, ServerPhotoPage } from '../../src/core/contracts/workPhotos.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

let server: StartedServer;
let project: ProjectRecord;
let office: TestClient;
let crew: TestClient;
beforeAll(async () => {
  server = await startServer();
  project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  office = await TestClient.signedIn(server.address, 'office');
  crew = await TestClient.signedIn(server.address, 'crew1');
});
afterAll(() => server.close());

/** Names of demo objects in a path, written like {KVz 1}, become their ids. */
function withIds(path: string): string {
  const records = [
    findDemoRecord(project.kvz, 'number', 'KVz 1'),
    findDemoRecord(project.schachts, 'number', 'S1'),
    findDemoRecord(project.muffen, 'designation', 'M1'),
    findDemoRecord(project.pops, 'designation', 'PoP Aue'),
    findDemoRecord(project.cables, 'cableDesignation', 'HK 1 Bahnhofstraße'),
    findDemoRecord(project.bundles, 'designation', 'MRV 14 Aue'),
  ];
  const [kvz, schacht, muffe, pop, cable, bundle] = records.map(({ id }) => id);
  const ids: Record<string, string | undefined> = { kvz, schacht, muffe, pop, cable, bundle };
  ids.evs = [...project.evs.values()][0]?.id;
  return path.replace(/\{(\w+)\}/g, (_, name) => ids[name] ?? randomUUID());
}

describe('what screens read', () => {
  it.each<[path: string, contract: z.ZodType, total?: number]>([
    ['/summary', ProjectSummary, 54],
    ['/members', ProjectMemberPage, 26],
    ['/import-warnings?kvzNumber=KVz%201', z.object({ warnings: z.array(ImportWarning).length(2) })],
    ['/work/remaining', WorkPackage],
    ['/work/people', z.array(UserRef).min(20)],
    ['/kvz?search=gartenstraße%202', KvzPage, 10],
    ['/kvz/{kvz}', KvzDetail],
    ['/kvz/{kvz}/comments', KvzCommentPage, 2],
    ['/schachts?sort=address&order=desc', pageOf(Schacht), 27],
    ['/schachts/{schacht}', Schacht],
    ['/muffen?search=auenstraße', pageOf(Muffe), 2],
    ['/muffen/{muffe}', MuffeDetail],
    ['/muffen/{muffe}/works', pageOf(MuffeCableWork), 7],
    ['/muffen/{muffe}/comments', pageOf(MuffeComment), 3],
    ['/pops?search=süd', pageOf(PopDetail), 1],
    ['/pops/{pop}', PopDetail],
    ['/pops/{pop}/evs?usedOnly=false', pageOf(Evs), 2],
    ['/pops/{pop}/evs?usedOnly=true', pageOf(Evs), 1],
    ['/pops/{pop}/evs/{evs}', EvsDetail],
    ['/pops/{pop}/cables', pageOf(CableConnectionWithDrum), 2],
    ['/pops/{pop}/comments', PopCommentPage, 2],
    ['/cables?muffeId={muffe}', pageOf(CableConnectionWithDrum), 7],
    ['/cables/{cable}', CableConnectionWithDrum],
    ['/cables/{cable}/tubes', pageOf(CableTube), 24],
    ['/cables/{cable}/allocations', CableAllocations],
    ['/bundles?kvzId={kvz}', pageOf(MicroductBundle), 1],
    ['/bundles/{bundle}', MicroductBundle],
    ['/bundles/{bundle}/ducts', pageOf(Microduct), 14],
    ['/planning/tasks', SpliceTaskPage, 12],
    ['/planning/evs', pageOf(Evs), 2],
    ['/history?kvzId={kvz}', HistoryPage, 11],
    ['/network-history?muffeId={muffe}', HistoryPage, 28],
    ['/pops/{pop}/history', HistoryPage, 13],
    ['/object-search/Muffe?search=m3', z.object({ items: z.array(z.object({ label: z.string() })) }), 1],
    ['/documents?page=1', pageOf(z.never()), 0],
    ['/documents/primary', z.object({ document: z.null() })],
    ['/work-photos/context/Muffe/{muffe}', PhotoContext],
    ['/work-photos/list/Kvz/{kvz}', ServerPhotoPage, 13],
  ])('%s', async (path, contract, total) => {
    const answer = await office.get(`/projects/${project.id}${withIds(path)}`);
    expect(answer.status).toBe(200);
    contract.parse(answer.body);
    expect(answer.body.total).toBe(total);
  });

  it('the company’s drums', async () => {
    z.object({ drums: z.array(PackageDrum).length(8) }).parse((await crew.get('/materials/summary')).body);
  });
});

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
  'POST P/cables',
  'PATCH P/cables/{cable}',
  'PATCH P/cables/{cable}/tubes/{x}',
  'POST P/bundles',
  'POST P/bundles/{bundle}/locations',
  'DELETE P/bundles/{bundle}/locations/{x}',
])('refuses an employee %s', async (request) => {
  const [method = '', path = ''] = request.split(' ');
  const body = method === 'GET' ? undefined : {};
  const answer = await crew.send(method, withIds(path.replace(/^P/, `/projects/${project.id}`)), body);
  expect(answer).toMatchObject({ status: 403, body: { code: 'FORBIDDEN' } });
});
