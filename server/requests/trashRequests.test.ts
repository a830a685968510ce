/*
 * Checks how projects are moved to the trash, listed there and restored, including refused and
 * repeated commands. Every test starts its own site, since the commands change whole projects.
 * Commands carry a request id, the version the user has seen and the typed name, and tests vary
 * one of these at a time. Some tests use the server's test controls instead, to skip the
 * confirmation.
 */
import { randomUUID } from 'node:crypto';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { type TrashedProject, TrashPage, TrashPreview } from '../../src/core/contracts/projectTrash.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';
import { TestClient } from '../TestClient.ts';

let site: DemoSite;
let office: Send;
beforeEach(async () => {
  site = await startDemoSite();
  office = await site.signIn('office');
});
afterEach(() => site.server.close());

it('moves a project to the trash, and restores it with everything in it', async () => {
  const { project } = site;
  // The project is the live object that the server changes, so the contents are cloned. Version
  // and time of change are left out of the comparison; everything else, including the marks of the
  // deletion, must be as before after restoring.
  const contents = () => {
    const { version: _, updatedAt: __, ...kept } = project;
    return structuredClone(kept);
  };
  const before = contents();
  const preview = TrashPreview.parse((await office('GET', '/trash-preview')).body);
  const command = { requestId: randomUUID(), version: preview.version, confirmName: preview.name };
  expect(await office('POST', '/trash', command)).toMatchObject({ status: 200 });
  // Repeats the request as after a lost answer.
  expect(await office('POST', '/trash', command)).toMatchObject({ status: 200 });
  // Even the preview is refused for a project in the trash, so the version for restoring has to
  // come from the trash list below.
  expect(await office('GET', '/trash-preview')).toMatchObject({
    status: 410,
    body: { code: 'PROJECT_DELETED' },
  });

  const [trashed] = await readTrash();
  expect(trashed).toMatchObject({ name: 'Auenviertel', daysLeft: 30, canRestore: true, offlineNotices: [] });
  expect(trashed?.deletedBy?.name).toBe('Katrin Vogt');
  const restore = { requestId: randomUUID(), version: trashed?.version, confirmName: 'Auenviertel' };
  expect(await office('POST', '/restore', restore)).toMatchObject({ status: 200 });
  // Without the request id, this repeat would be refused with PROJECT_NOT_DELETED, as the project
  // has already left the trash.
  expect(await office('POST', '/restore', restore)).toMatchObject({ status: 200 });
  expect(await office('GET', '')).toMatchObject({ status: 200 });
  expect(contents()).toEqual(before);
});

it.each([
  [
    'a name with different capitalization',
    'Auenviertel',
    '/trash',
    { confirmName: 'auenviertel' },
    'PROJECT_NAME_MISMATCH',
  ],
  ['a name with a blank', 'Auenviertel', '/trash', { confirmName: 'Auenviertel ' }, 'PROJECT_NAME_MISMATCH'],
  ['a stale version', 'Auenviertel', '/trash', { version: 7 }, 'STALE_WRITE'],
  ['to delete a project that is already in the trash', 'Kirchplatz', '/trash', {}, 'PROJECT_ALREADY_DELETED'],
  ['to restore a project that isn’t in the trash', 'Auenviertel', '/restore', {}, 'PROJECT_NOT_DELETED'],
  ['to restore a project after the deadline', 'Mühlweg', '/restore', {}, 'PROJECT_RESTORE_EXPIRED'],
  [
    'to restore a project with a wrong name',
    'Kirchplatz',
    '/restore',
    { confirmName: 'Kirche' },
    'PROJECT_NAME_MISMATCH',
  ],
])('refuses %s', async (_, name, command, fields, code) => {
  // Version and deletedAt are copied out before the command, so that the last check can show that
  // the refusal left both unchanged.
  const { id, version, deletedAt } = findDemoRecord(site.server.store.records.projects, 'name', name);
  // The rows concern different projects, so the client sends full paths instead of using the
  // sender for the site's own project.
  const client = await TestClient.signedIn(site.server.address, 'office');
  // The input is valid by default, and the fields of the row replace single values. Each row
  // therefore has just one reason to be refused.
  const input = { requestId: randomUUID(), version, confirmName: name, ...fields };
  const answer = await client.send('POST', `/projects/${id}${command}`, input);
  expect(answer).toMatchObject({ status: 409, body: { code } });
  expect(site.server.store.records.projects.get(id)).toMatchObject({ version, deletedAt });
});

it('accepts the request id of a refused command again, but not that of a successful one with other data', async () => {
  const { version } = site.project;
  // The version is one too high, which makes the first attempt stale.
  const command = { requestId: randomUUID(), version: version + 1, confirmName: 'Auenviertel' };
  expect((await office('POST', '/trash', command)).body.code).toBe('STALE_WRITE');
  // The same request id now succeeds with the right version, so a refusal doesn't use it up.
  // Afterwards the id belongs to this data: sending the first command again gives a conflict, not
  // another STALE_WRITE.
  expect((await office('POST', '/trash', { ...command, version })).status).toBe(200);
  expect((await office('POST', '/trash', command)).body.code).toBe('IDEMPOTENCY_CONFLICT');
});

it('lists only devices that have reported since the project was last moved to the trash', async () => {
  const crew = await site.signIn('crew1');
  const report = { deviceId: 'tablet', pendingCount: 3, photoCount: 1 };
  const { testControls } = site.server;
  testControls.trashProject(site.project.id);
  await crew('POST', '/offline/blocked', report);
  const notice = { user: { name: 'Jonas Beck' }, pendingCount: 3, photoCount: 1 };
  expect((await readTrash())[0]?.offlineNotices).toMatchObject([notice]);
  // Restoring and deleting again starts a new period, so the earlier report no longer counts. The
  // same device appears again only after it has sent a new report.
  testControls.restoreProject(site.project.id);
  testControls.trashProject(site.project.id);
  expect((await readTrash())[0]?.offlineNotices).toEqual([]);
  await crew('POST', '/offline/blocked', report);
  expect((await readTrash())[0]?.offlineNotices).toMatchObject([notice]);
});

it('lists the projects in the company’s trash, latest first', async () => {
  const { testControls, store } = site.server;
  const neudorf = [...store.records.projects.values()].filter(({ locality }) => locality === 'Neudorf');
  for (const { id } of neudorf) testControls.trashProject(id);
  // Trashed last, this project would head the list if it belonged to the user's company.
  testControls.trashProject(findDemoRecord(store.records.projects, 'name', 'Leuchtturmweg').id);
  const names = (await readTrash()).map(({ name }) => name);
  // The number includes Kirchplatz and Mühlweg, which are in the trash from the start and come
  // last because they were deleted earliest.
  expect(names).toHaveLength(22);
  expect([names[0], ...names.slice(-2)]).toEqual([neudorf.at(-1)?.name, 'Kirchplatz', 'Mühlweg']);
});

/**
 * The trash belongs to the company and not to a project, so this signs in a client that isn't
 * bound to a project's path.
 */
async function readTrash(): Promise<TrashedProject[]> {
  const client = await TestClient.signedIn(site.server.address, 'office');
  return TrashPage.parse((await client.get('/project-trash?page=1')).body).items;
}
