/*
 * Checks the topology routes over HTTP against the last analysis of the demo project "Birkenpark".
 * One site is started for the whole file, so decisions and reference records stay in place for the
 * tests that follow, and their order matters: the filter table expects the state before any
 * decision is sent. Tests look up an item in the shared run, then send the decision through the
 * office user's connection and compare the answer.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import {
  AnalysisTopology,
  TOPOLOGY_REVIEW_FIELDS,
  TopologyItem,
} from '../../src/core/contracts/recognition.ts';
import { found } from '../Refusal.ts';
import type { AnalysisRecord } from '../records/documents.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
let run: AnalysisRecord;
beforeAll(async () => {
  site = await startDemoSite('Birkenpark');
  office = await site.signIn('office');
  // A Map yields its values in insertion order, so this is the analysis that was added last. If
  // there is none, found stops the setup here instead of letting each test fail later.
  run = found([...site.project.analyses.values()].at(-1));
});
afterAll(() => site.server.close());

/**
 * Parsing with the contract makes a test fail when the answer no longer fits the schema, before
 * any value is compared.
 */
async function list(query: string): Promise<AnalysisTopology> {
  return AnalysisTopology.parse((await office('GET', `/analyses/${run.id}/topology?${query}`)).body);
}

/** Sends a decision on the connection that was read in the given line. */
async function decide(type: string, line: string, action: string, fields: object = {}) {
  // The line is only the end of a key: "KVz 304" finds "CABLE_TERMINATION: Kabel VK 12, KVz 304".
  // The first match wins, so the ending has to be specific enough for its type.
  const { id } = found(run.topology.find((item) => item.type === type && item.key.endsWith(line)));
  const path = `/analyses/${run.id}/topology/${id}`;
  // Reads the version right before the decision. Several tests decide on the same item repeatedly,
  // and a remembered version could be outdated by then.
  const { version } = TopologyItem.parse((await office('GET', path)).body);
  return office('PATCH', path, { version, action, comment: 'Am Plan geprüft', fields });
}

// Queries are sent as they stand, so blanks are written as %20. Without a section, nodes and edges
// are both searched. The expected keys are compared in order, which also fixes the order of the
// list.
it.each<[query: string, names: string[]]>([
  ['section=nodes&kind=Muffe&search=m10', ['Muffe M10, Schacht S41']],
  ['section=nodes&problem=KVZ_WITHOUT_CABLE', ['KVz 306']],
  ['section=nodes&problem=MUFFE_WITHOUT_CONTEXT', ['Muffe M11, Schacht S42']],
  ['section=edges&problem=CABLE_END_UNKNOWN', ['CABLE_TERMINATION: Kabel VK 12, KVz 304']],
  ['section=nodes&kvz=KVz%20301&cable=vk', ['Kabel VK 9', 'Kabel VK 9, KVz 301']],
  ['section=evs&evs=71', ['EVS 71']],
  [
    'cable=vk%2011&status=CONFLICT',
    [
      ...['M9', 'KVz 303', 'M10'].map((end) => `CABLE_TERMINATION: Kabel VK 11, ${end}`),
      'SOURCE_CONTRADICTION: Kabel VK 11',
    ],
  ],
  ['status=CONFIRMED', ['CABLE_TERMINATION: Kabel VK 13, KVz 305']],
])('finds the items for %s', async (query, names) => {
  expect((await list(query)).items.map(({ key }) => key)).toEqual(names);
});

it('shows the hierarchy of objects, and marks an earlier decision that the new analysis contradicts', async () => {
  const { tree, items } = await list('status=CONFIRMED');
  const schacht = tree.find(({ key }) => key === 'Schacht S41');
  // The empty object accepts any first child, so that only the path from the Schacht through the
  // Muffe down to KVz 105 is fixed.
  expect(schacht).toMatchObject({
    children: [{ key: 'Muffe M10, Schacht S41', children: [{}, { children: [{ key: 'KVz 105' }] }] }],
  });
  expect(items).toMatchObject([{ manualNotice: true, decision: { fields: { ownerKey: 'KVz 105' } } }]);
});

it('rates the recognized EVS by the reference data', async () => {
  const { documentId } = run;
  const record = {
    ...{ objectType: 'Evs', designation: '70', rawValue: 'EVS 70', normalized: { number: 70 }, related: [] },
    ...{ region: { pageNumber: 1, x: 0, y: 0, width: 1, height: 0.5 }, source: '', status: 'CONFIRMED' },
  };
  // The figures are read before and after the new record, and compared by difference. The test
  // thus doesn't depend on how many reference records the demo data has: one more matching EVS
  // raises both referenceCount and tp by 1, while detectedCount stays 2.
  const { quality: before } = await list('section=evs');
  const added = await office('POST', `/documents/${documentId}/reference/records`, record);
  expect(added.status).toBe(200);
  const { quality } = await list('section=evs');
  const { referenceCount, tp } = found(before).evsNumbers;
  expect(quality).toMatchObject({
    evsNumbers: { detectedCount: 2, referenceCount: referenceCount + 1, tp: tp + 1 },
    evsCableReferences: { unconfirmedPhysicalBindings: 2 },
  });
});

describe('refuses a decision with', () => {
  const spliced = 'HK 9 Bd 3 auf VK 10 Bd 1';
  // Each row names the expected code without its prefix, the connection, and the fields that make
  // the decision unacceptable. The first two rows send no fields at all. The lines recur, for
  // example "KVz 304" three times, so a row must not leave a confirmed decision behind.
  it.each<[code: string, type: string, line: string, fields?: object]>([
    ['VARIANT_REQUIRED', 'SOURCE_CONTRADICTION', 'VK 11'],
    ['INVALID_REVIEW_FIELDS', 'CABLE_TERMINATION', 'KVz 304'],
    ['INVALID_REVIEW_FIELDS', 'CABLE_TERMINATION', 'KVz 304', { sourceTube: 1 }],
    ['INVALID_OWNER', 'CABLE_TERMINATION', 'KVz 304', { ownerKey: 'Kabel VK 9' }],
    ['INVALID_SEGMENT', 'SPLICE_ASSIGNMENT', spliced, { targetSegmentKey: 'Kabel HK 9' }],
    ['INVALID_END', 'SPLICE_ASSIGNMENT', spliced, { targetEndKey: 'Kabel VK 10, KVz 302' }],
    ['TUBE_CAPACITY', 'SPLICE_ASSIGNMENT', spliced, { targetTube: 5 }],
    ['EVS_POSITION', 'EVS_TUBE_REFERENCE', 'Kassette 1 A', { cassetteNumber: 4 }],
    ['EVS_POSITION', 'EVS_CABLE_REFERENCE', 'Kassette 1 A', { evsNumber: 7 }],
  ])('TOPOLOGY_%s for %s %s %o', async (code, type, line, fields) => {
    // Only the code is compared: "INVALID_OWNER" in the table stands for "TOPOLOGY_INVALID_OWNER"
    // in the answer.
    expect((await decide(type, line, 'CONFIRM', fields)).body.code).toBe(`TOPOLOGY_${code}`);
  });

  it('a tube that another confirmed splice uses', async () => {
    // This splice occupies tube 1 of its source cable once it is confirmed. The reserve then
    // claims the same tube with sourceTube 1, which is what leads to the conflict. The
    // confirmation stays in the shared run for the rest of the file.
    const first = await decide('SPLICE_ASSIGNMENT', 'HK 9 Bd 1 auf VK 9 Bd 1', 'CONFIRM');
    expect(first.body.status).toBe('CONFIRMED');
    const second = await decide('SPLICE_RESERVE', 'Reserve', 'CONFIRM', { sourceTube: 1 });
    expect(second.body.code).toBe('TOPOLOGY_END_ALLOCATION_CONFLICT');
  });
});

it('stores a comment without a decision, and names the object that the reviewer chose', async () => {
  const line = 'Kabel VK 12, KVz 304';
  expect((await decide('CABLE_TERMINATION', line, 'COMMENT')).body).toMatchObject({
    status: 'NEW',
    decision: { comment: 'Am Plan geprüft', fields: { ownerDesignation: 'KVz 304' } },
  });
  // Only the key of the new owner is sent. Its designation and type in the answer are derived by
  // the server, and the status stays NEW, since an edit isn't a decision yet.
  const edited = await decide('CABLE_TERMINATION', line, 'EDIT', { ownerKey: 'KVz 306' });
  expect(edited.body).toMatchObject({
    status: 'NEW',
    decision: { fields: { ownerDesignation: 'KVz 306', ownerType: 'KVZ' } },
  });
  expect((await decide('CABLE_TERMINATION', line, 'REJECT')).body.status).toBe('REJECTED');
  // The rejected connection was the only one with this problem in the filter table above, so the
  // list is now empty. This is why the table has to run before this test.
  expect((await list('section=edges&problem=CABLE_END_UNKNOWN')).total).toBe(0);
});

it('provides entries and connections of every kind for a review in the demo company', () => {
  // An entry id without an entry fails here, so the count of 30 can't hide a dangling id.
  const entries = run.entryIds.map((id) => found(site.project.importEntries.get(id)));
  const count = (values: readonly unknown[]) => new Set(values).size;
  // Apart from the number of entries, the figures count distinct values. For reviewable, flatMap
  // drops items that have no type or whose type has no review fields, so that 6 is the number of
  // different types that can be reviewed.
  expect({
    entries: entries.length,
    kinds: count(entries.map(({ objectType }) => objectType)),
    states: count(entries.map(({ status }) => status)),
    categories: count(entries.map(({ recognition }) => recognition?.category)),
    relations: count(run.edges.map(({ relationType }) => relationType)),
    reviewable: count(run.topology.flatMap(({ type }) => (type && TOPOLOGY_REVIEW_FIELDS[type] ? type : []))),
  }).toEqual({ entries: 30, kinds: 9, states: 5, categories: 4, relations: 5, reviewable: 6 });
});

it('refuses decisions on splices among the proposed connections, since the topology lists them, too', async () => {
  const { id, version, sourceEntryId } = found(
    run.edges.find(({ relationType }) => relationType === 'SPLICE'),
  );
  // The version is the current one, so that the refusal comes from the kind of the edge and not
  // from a stale write.
  const edge = { version, sourceEntryId, targetEntryId: null, status: 'CONFIRMED', reason: 'Geprüft' };
  const answer = await office('PATCH', `/analyses/${run.id}/edges/${id}`, edge);
  expect(answer.body.code).toBe('USE_TOPOLOGY_REVIEW');
});
