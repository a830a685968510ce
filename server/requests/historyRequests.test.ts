/*
 * Checks the filters, order and links of the log against five entries that are written straight
 * into the project's activity. The id of each entry is its index, so the joined ids of an answer
 * show in one short string which entries were found and in which order. The same table also covers
 * the history requests, whose items have the fields that HistoryPage reads from the log's items
 * too.
 */
import { randomUUID } from 'node:crypto';
import { expect, it, onTestFinished } from 'vitest';
import type { EntityKind } from '../../src/core/contracts/enumerations.ts';
import { ActivityPage, HistoryPage } from '../../src/core/contracts/history.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import type { ActivityAction } from '../records/activityActions.ts';
import { startDemoSite } from '../startDemoSite.ts';

it('filters the log by each parameter, and links each entry to the record that shows the change', async () => {
  const { server, project, signIn } = await startDemoSite();
  onTestFinished(() => server.close());
  const send = await signIn('crew1');
  const { users } = server.store.records;
  const [office, crew] = ['office', 'crew2'].map((login) => findDemoRecord(users, 'login', login).id);
  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const cable = findDemoRecord(project.cables, 'cableDesignation', 'VK 1 Lindenallee');
  const plan = found([...project.plans.values()].find(({ ownerId }) => ownerId === muffe.id));
  const documentId = randomUUID();

  // The last entry names a random id, so it stands for a cable that isn't in the project. It must
  // still be listed.
  const entries: [actorId: string | undefined, action: ActivityAction, kind: EntityKind, objectId: string][] =
    [
      [office, 'MUFFE_UPDATED', 'Muffe', muffe.id],
      [crew, 'CABLE_END_UPDATED', 'CableEnd', cable.ends[0].id],
      [crew, 'SPLICE_PROGRESS_UPDATED', 'SpliceAssignment', found(plan.assignments[0]).id],
      [office, 'SOURCE_DOCUMENT_CREATED', 'Project', project.id],
      [office, 'CONNECTION_UPDATED', 'CableConnection', randomUUID()],
    ];
  // Empties the array in place, because the server reads this same array.
  project.activity.length = 0;
  for (const [index, [actorId = '', action, kind, objectId]] of entries.entries()) {
    const source = kind === 'Project' ? { documentId } : undefined;
    // The entries are an hour apart, from 00:00 to 04:00 UTC, and are pushed oldest first.
    const createdAt = `2026-03-01T0${index}:00:00.000Z`;
    const entry = { id: String(index), action, createdAt, actorId, kind, objectId, changes: null, source };
    project.activity.push(entry);
  }

  // The ids are expected newest first. In the case with both limits, 03:30+01:00 is 02:30 UTC, so
  // entry 3 at 03:00 is too late, while entry 1 at exactly 01:00 still counts: "21". The plus sign
  // is written as %2B because a plain one in a query is read as a space.
  const cases: [path: string, ids: string][] = [
    ['activity?', '43210'],
    [`activity?actorId=${crew}`, '21'],
    ['activity?action=MUFFE_UPDATED', '0'],
    ['activity?entityType=CableEnd', '1'],
    [`activity?entityId=${muffe.id}`, '20'],
    [`activity?entityId=${cable.id}`, '1'],
    [`activity?entityId=${cable.ends[0].id}`, '1'],
    [`activity?documentId=${documentId}`, '3'],
    ['activity?from=2026-03-01T01:00:00.000Z&to=2026-03-01T03:30:00%2B01:00', '21'],
    ['activity?category=TECHNICAL', '40'],
    ['activity?category=EXECUTION', '21'],
    ['activity?category=SOURCE', '3'],
    [`activity?entityId=${muffe.id}&category=TECHNICAL`, '0'],
    [`history?kvzId=${kvz.id}`, '1'],
    [`network-history?muffeId=${muffe.id}`, '210'],
  ];
  for (const [path, ids] of cases) {
    const { items } = HistoryPage.parse((await send('GET', `/${path}`)).body);
    expect(items.map(({ id }) => id).join(''), path).toBe(ids);
  }
  for (const query of ['category=ELSE', 'from=yesterday']) {
    expect((await send('GET', `/activity?${query}`)).status, query).toBe(400);
  }

  const { items } = ActivityPage.parse((await send('GET', '/activity')).body);
  // The unknown cable falls back to the project, the splice assignment leads to its plan, and the
  // cable end to its cable.
  expect(items.map(({ object }) => [object.kind, object.id])).toEqual([
    ['Project', project.id],
    ['Project', project.id],
    ['SplicePlan', plan.id],
    ['CableConnection', cable.id],
    ['Muffe', muffe.id],
  ]);
  expect(items[2]?.object).toMatchObject({ muffeId: muffe.id, label: expect.stringContaining('M1') });
});
