/*
 * Checks the object search and the document sources on the demo project Auenviertel, as an
 * employee. One server serves all tests, which only read from it. Search paths are written with
 * names in braces, and withIds replaces these with ids from the server's own records before each
 * request. The expected labels show what a search matches, how a plan limits it and how results
 * are sorted.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { FoundObjectPage, ObjectSourcesAnswer } from '../../src/core/contracts/objectSearch.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

let server: StartedServer;
let crew: TestClient;
let site: ProjectRecord;
beforeAll(async () => {
  server = await startServer();
  crew = await TestClient.signedIn(server.address, 'crew1');
  site = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
});
afterAll(() => server.close());

// The text is matched against the whole label regardless of case, so 'S1 · AUEN' finds 'S1 ·
// Auenstraße 4'. With a plan, the role decides which cables count: the same text 'lindenallee'
// finds tubes at M1 as OUTGOING but none as INCOMING. At the POP, INCOMING finds the tubes of its
// cables. Spaces are escaped because each string is part of a URL.
it.each<[search: string, labels: string[]]>([
  ['Schacht?search=S1%20·%20AUEN', ['S1 · Auenstraße 4']],
  ['Schacht?search=wiesenweg%2020', ['Wiesenweg 20']],
  ['Kvz?search=lindenallee%201', ['KVz 1 · Lindenallee 1']],
  ['Muffe?parentId={S1}', ['S1 · M1 · Auenstraße 4', 'S1 · M4 · Auenstraße 4']],
  ['Pop', ['MFG Nord', 'MFG Süd · Südring 12', 'PoP Aue · Bahnhofstraße 1']],
  ['CableConnection?search=hk%202', ['HK 2 Wiesenweg · PoP Aue → M2']],
  [
    'Microduct?parentId={bundle}&search=ring',
    ['MRV 14 Aue · 13 · Rot · Ring', 'MRV 14 Aue · 14 · Grün · Doppelring'],
  ],
  [
    'CableTube?planId={M1}&role=OUTGOING&search=lindenallee%20·%20bd%201',
    ['VK 1', 'VK 2', 'VK 3'].map((name) => `${name} Lindenallee · Bd 1`),
  ],
  ['CableTube?planId={M1}&role=INCOMING&search=lindenallee', []],
  [
    'CableTube?planId={pop}&role=INCOMING&search=hk-bd%204',
    ['HK 1 Bahnhofstraße · HK-Bd 4', 'HK 2 Wiesenweg · HK-Bd 4', 'HK 4 Mühlenweg · HK-Bd 4'],
  ],
  // M1 has another cable outside the plan, but its tubes are unknown.
  ['CableConnection?planId={M1}&scope=AVAILABLE', ['Altkabel 7 · S2 · M3 → S1 · M1']],
  ['CableConnection?planId={M1}&scope=INCLUDED&role=INCOMING', ['HK 1 Bahnhofstraße · PoP Aue → S1 · M1']],
  [
    'CableConnection?planId={pop}&scope=INCLUDED&role=INCOMING&search=wiesen',
    ['HK 2 Wiesenweg · PoP Aue → M2'],
  ],
  ['Evs?planId={pop}', ['EVS 1 · PoP Aue', 'EVS 2 · PoP Aue', 'EVS 3 · PoP Aue']],
  ['Evs?planId={M1}', []],
  ['EvsCassette?parentId={evs}', ['1', '2', '3']],
  ['EvsPosition?parentId={cassette}', ['A', 'B']],
  ['MicroductBundle?search=aue', ['MRV 14 Aue']],
  ['SplicePlan?search=PoP%20Aue', ['PoP Aue · 1', 'PoP Aue · 2']],
  [
    'SpliceAssignment?parentId={M1}&search=hk%201%20bahnhofstraße%20·%20hk-bd%201%20',
    ['HK 1 Bahnhofstraße · HK-Bd 1 → VK 1 Lindenallee · Bd 1'],
  ],
  ['SpliceReserve?parentId={M1}&search=vk%202%20lindenallee%20·%20bd%203', ['VK 2 Lindenallee · Bd 3']],
  ['CableEnd?search=VK%201%20', ['VK 1 Lindenallee · A · S1 · M1', 'VK 1 Lindenallee · B · KVz 1']],
  ['CableContinuity', ['VK 6 Mühlenweg → VK 7 Mühlenweg']],
  ['SpliceProposal', ['HK 1 Bahnhofstraße · HK-Bd 7', 'HK 1 Bahnhofstraße · HK-Bd 8']],
])('finds the objects for %s', async (search, labels) => {
  const answer = await crew.get(`/projects/${site.id}/object-search/${withIds(search)}`);
  const { items, total } = FoundObjectPage.parse(answer.body);
  // The order is compared too, so this also covers the sorting by label.
  expect(items.map(({ label }) => label)).toEqual(labels);
  // The total counts matches on all pages, so a search added here must fit on one page.
  expect(total).toBe(labels.length);
});

it('returns the selected object even if it doesn’t match the search', async () => {
  const { id } = findDemoRecord(site.kvz, 'number', 'KVz 2');
  const answer = await crew.get(`/projects/${site.id}/object-search/Kvz?search=nothing&selectedId=${id}`);
  // The total stays 0, since the selected object is sent beside the matches and not as one of
  // them.
  expect(answer.body).toMatchObject({ total: 0, selected: { id, label: 'KVz 2 · Lindenallee 2' } });
});

// KVz 1 was read from regions and KVz 2 wasn't, so only the first may appear in the answer.
it('lists the regions in documents from which an object was read, page by page', async () => {
  const [known, unknown] = ['KVz 1', 'KVz 2'].map((number) => findDemoRecord(site.kvz, 'number', number).id);
  const read = async (page: number) => {
    // The page applies to each id separately.
    const path = `/projects/${site.id}/object-sources/Kvz?ids=${known},${unknown}&page=${page}`;
    return ObjectSourcesAnswer.parse((await crew.get(path)).body).items;
  };
  const [first, second] = [await read(1), await read(2)];
  expect(Object.keys(first)).toEqual([known]);
  // Of the 7 regions, 5 are on the first page, which leaves 2 for the second.
  expect(first[found(known)]).toMatchObject({ total: 7, regions: { length: 5 } });
  // Regions of documents that are no longer current are listed as well, and marked as such.
  expect(second[found(known)]?.regions.map(({ isCurrent }) => isCurrent)).toEqual([true, false]);
});

/**
 * Replaces names in braces with ids. M1 and pop stand for the approved plans of these objects, not
 * for the objects themselves, so they also work as the parent of splices. The ids are looked up on
 * each call, after the server has started.
 */
function withIds(search: string): string {
  // An owner can have several plans, as PoP Aue does, so the status is needed to pick one.
  const planOf = (ownerId: string) =>
    [...site.plans.values()].find((plan) => plan.ownerId === ownerId && plan.status === 'APPROVED');
  const evs = findDemoRecord(site.evs, 'number', 2);
  // Some lookups may give undefined. This only matters if a search uses that name.
  const ids: Readonly<Record<string, string | undefined>> = {
    S1: findDemoRecord(site.schachts, 'number', 'S1').id,
    M1: planOf(findDemoRecord(site.muffen, 'designation', 'M1').id)?.id,
    pop: planOf(findDemoRecord(site.pops, 'designation', 'PoP Aue').id)?.id,
    bundle: findDemoRecord(site.bundles, 'designation', 'MRV 14 Aue').id,
    evs: evs.id,
    cassette: evs.cassettes[0]?.id,
  };
  // For 'Evs?planId={pop}', the group captures 'pop' and the braces disappear with it. A misspelt
  // name fails here instead of sending a wrong search.
  return search.replace(/\{(\w+)\}/g, (_, name) => found(ids[name]));
}
