/*
 * Checks assignments, project membership, comments and progress as several users see them, on a
 * demo site that is new for each test. The later tests compare different views of the same
 * objects: the server's lists, the offline package with the device's own functions, the map and
 * the object pages. These must agree, since people in the office and on site rely on different
 * ones.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { MapObject } from '../../src/core/contracts/mapModel.ts';
import { type WorkObject, WorkObjectKind } from '../../src/core/contracts/work.ts';
import { objectState } from '../../src/offline/work/objectState.ts';
import { packageWorkSummary } from '../../src/offline/work/packageWorkSummary.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { type DemoSite, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
beforeEach(async () => {
  site = await startDemoSite();
});
afterEach(() => site.server.close());

it('lets crews take unassigned work, and only the office assign work to others', async () => {
  const { id } = findDemoRecord(site.project.kvz, 'number', 'KVz 7');
  // Returns the error code of a refusal or else the status, so that each step below fits on one
  // line.
  const assign = async (login: string, assignee: string, version: number) => {
    const send = await site.signIn(login);
    const assigneeId = userId(assignee);
    const { status, body } = await send('PATCH', `/work/Kvz/${id}/assignee`, { assigneeId, version });
    return body.code ?? status;
  };
  // The version goes from 0 to 1 with the first success. Crew2 therefore gets STALE_WRITE with
  // version 0, and only with version 1 the FORBIDDEN for taking work that somebody else has. The
  // refused steps don't raise the version, so the office still succeeds with 1.
  expect(await assign('crew1', 'crew2', 0)).toBe('FORBIDDEN');
  expect(await assign('crew1', 'crew1', 0)).toBe(200);
  expect(await assign('crew2', 'crew2', 0)).toBe('STALE_WRITE');
  expect(await assign('crew2', 'crew2', 1)).toBe('FORBIDDEN');
  // The version is current and the office may assign, so the refusal is about the assignee, who
  // isn't among the people to whom work can be assigned.
  expect(await assign('office', 'other', 1)).toBe('NOT_FOUND');
  expect(await assign('office', 'crew2', 1)).toBe(200);
  const crew2 = await site.signIn('crew2');
  const tasks = await crew2('GET', `/work?assignee=${userId('crew2')}`);
  expect(tasks.body.objects).toMatchObject([{ id, assignee: { name: 'Oleg Markow' } }]);
});

it('withdraws an employee’s access to a project, and restores it', async () => {
  const office = await site.signIn('office');
  const crew = await site.signIn('crew2');
  const member = `/members/${userId('crew2')}`;
  // Counts by request each time. The test compares with the first count instead of a fixed number
  // of members.
  const countMembers = async () => (await office('GET', '/members')).body.total;
  const memberCount = await countMembers();
  await office('DELETE', member, {});
  // The crew's session was opened before the withdrawal, so access is evidently checked on each
  // request and not only when signing in.
  expect((await crew('GET', '')).status).toBe(403);
  expect(await countMembers()).toBe(memberCount - 1);
  await office('PUT', member, {});
  expect((await crew('GET', '')).status).toBe(200);
  expect((await office('DELETE', `/members/${userId('office2')}`, {})).status).toBe(404);
});

it('lets users change only their own comments, and administrators delete all', async () => {
  const { id } = findDemoRecord(site.project.muffen, 'designation', 'M1');
  const [crew1, crew2, office] = [
    await site.signIn('crew1'),
    await site.signIn('crew2'),
    await site.signIn('office'),
  ];
  const written = await crew1('POST', `/muffen/${id}/comments`, {
    text: ' Deckel fest ',
    checklistCode: 'CABLE',
  });
  // The blanks around the text are removed before it is stored.
  expect(written.body).toMatchObject({ text: 'Deckel fest', checklistCode: 'CABLE', version: 0 });
  const path = `/muffen/${id}/comments/${written.body.id}`;
  expect((await crew2('PATCH', path, { text: 'x', version: 0 })).status).toBe(403);
  expect((await crew1('PATCH', path, { text: 'Deckel lose', version: 0 })).body.text).toBe('Deckel lose');
  // The change by crew1 has raised the version to 1, so even an administrator can't delete with 0.
  // This keeps somebody from deleting a text they haven't seen.
  expect((await office('DELETE', path, { version: 0 })).body).toEqual({ code: 'STALE_WRITE' });
  expect((await office('DELETE', path, { version: 1 })).status).toBe(200);
});

it('shows a splice completed online in the next package', async () => {
  const crew = await site.signIn('crew1');
  const { items } = (await crew('GET', '/planning/tasks')).body;
  // Picks a task that is neither started nor completed, because the test goes through both steps
  // itself.
  const open = items.find(({ progress }: { progress: { startedAt: string | null; completed: boolean } }) => {
    return progress.startedAt === null && !progress.completed;
  });
  const start = { version: open.progress.version };
  expect((await crew('POST', `/planning/tasks/${open.id}/start`, start)).status).toBe(200);
  // Starting and completing each raise the version by one. From version 0, the start sends 0, the
  // completion sends 1, and the package shows 2.
  const done = { version: start.version + 1, completed: true, comment: 'Dämpfung in Ordnung' };
  expect((await crew('PATCH', `/splice-assignments/${open.id}/progress`, done)).status).toBe(200);
  const { objects, comments } = (await crew('GET', `/offline/package?ids=${open.muffeId}`)).body;
  const packed = objects[0].assignments.find(({ id }: { id: string }) => id === open.id);
  expect(packed.progress).toMatchObject({ completed: true, version: start.version + 2 });
  // The comment given on completion appears among the comments of the package, too.
  expect(comments[0].text).toBe('Dämpfung in Ordnung');
});

function userId(login: string): string {
  return findDemoRecord(site.server.store.records.users, 'login', login).id;
}

it('counts objects by kind like the device does, so that a house distribution isn’t a KVz', async () => {
  const crew = await site.signIn('crew1');
  const { objectCounts } = (await crew('GET', '/work?summary=true')).body;
  const offlinePackage = (await crew('GET', '/offline/package')).body;
  const objects: readonly WorkObject[] = offlinePackage.objects;
  // Without a house distribution in the data, the counts below would agree even if it were counted
  // as a KVz.
  expect(objects.some(({ isHouseDistribution }) => isHouseDistribution)).toBe(true);
  for (const kind of WorkObjectKind.options) {
    const { length } = objects.filter((object) => object.kind === kind);
    // Compares three ways of counting with the objects in the package: the server's summary, the
    // summary the device computes from the package, and the total of the filtered list. The kind
    // is the message, so a failure tells which one differs.
    expect(
      [
        objectCounts[kind].total,
        packageWorkSummary(offlinePackage).objectCounts[kind]?.total,
        (await crew('GET', `/work?kind=${kind}`)).body.total,
      ],
      kind,
    ).toEqual([length, length, length]);
  }
});

it('shows the same state of an object in lists, on the map and on its page', async () => {
  const { project } = site;
  const office = await site.signIn('office');
  const { objects, snapshots } = (await office('GET', '/work/remaining')).body;
  const places: readonly MapObject[] = (await office('GET', '/map')).body.objects;
  const told = new Set<string>();
  for (const [path, records] of [
    ['kvz', project.kvz],
    ['muffen', project.muffen],
  ] as const) {
    for (const id of records.keys()) {
      const { status } = (await office('GET', `/${path}/${id}`)).body;
      // Destructuring fails if there is no snapshot, so every KVz and Muffe has to be in the
      // answer, including completed ones.
      const { data } = snapshots.find((snapshot: WorkObject) => snapshot.id === id);
      const listed = objects.find((object: WorkObject) => object.id === id);
      const place = places.find((object) => object.id === id);
      // The state that the device computes from list entry and snapshot, and the one on the map,
      // must both equal the status on the object's page.
      expect([objectState(listed, data), place?.status], listed.label).toEqual([status, status]);
      told.add(status);
    }
  }
  // Makes sure that the demo data has covered all four states. Otherwise the comparison could pass
  // without ever meeting one of them.
  expect([...told].sort()).toEqual(['COMPLETED', 'COMPLETED_WITH_ISSUES', 'IN_PROGRESS', 'NOT_STARTED']);
});
