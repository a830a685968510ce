/*
 * Tests that reports, comments and log entries about a cable keep its old name once the cable is
 * gone, and that the reports link to an object that still exists. Both tests open the same demo
 * site and attach reports and a comment before the cable disappears, then read the lists again.
 * The replacement goes through the requests for preview, stage and apply, with the staged plans
 * completed directly in the records in between; the removal calls removeCable directly.
 */
import { expect, it, onTestFinished } from 'vitest';
import { ErrorReportPage } from '../../src/core/contracts/errorReports.ts';
import { ActivityPage } from '../../src/core/contracts/history.ts';
import { completeDraft } from '../changes/completeDraft.ts';
import { removeCable } from '../changes/removeCable.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import type { CableRecord } from '../records/network.ts';
import { type DemoSite, startDemoSite } from '../startDemoSite.ts';

const report = { field: 'cableDesignation', incorrect: 'VK 1', suggested: 'VK 1a', comment: '' };

it('still names a replaced cable, and links to its replacement', async () => {
  const { project, office, crew, old, direction } = await openSite();
  // One report is on the cable and one on its second end, because both must lead to the new cable
  // later.
  await crew('POST', `/edit/CableConnection/${old.id}/reports`, report);
  await crew('POST', `/edit/CableEnd/${old.ends[1].id}/reports`, report);
  const comments = `/muffen/${direction.muffeId}/comments`;
  await crew('POST', comments, { text: 'Zu kurz', workId: direction.id });

  await replace(project, office, old, 'VK 1 neu');
  const laid = findDemoRecord(project.cables, 'cableDesignation', 'VK 1 neu');
  const { items } = ErrorReportPage.parse((await office('GET', '/error-reports')).body);
  // The id is that of the new cable, but the label still starts with the old designation: the link
  // follows the replacement and the name doesn't.
  const about = { kind: 'CableConnection', id: laid.id, label: expect.stringMatching(/^VK 1 Gartenweg · /) };
  expect(items.slice(0, 2).map(({ object }) => object)).toEqual([about, about]);
  const [comment] = (await crew('GET', comments)).body.items;
  expect(comment.workLabel).toMatch(/^VK 1 Gartenweg · .*M1/);

  // The change must be found by the id of either cable, and exactly once, since toMatchObject also
  // compares the length of arrays.
  for (const cable of [old, laid]) {
    const log = await office('GET', `/activity?entityId=${cable.id}&action=TOPOLOGY_CHANGE_APPLIED`);
    expect(ActivityPage.parse(log.body).items.map(({ changes }) => changes)).toMatchObject([
      { before: { cableDesignation: 'VK 1 Gartenweg' }, after: { cableDesignation: 'VK 1 neu' } },
    ]);
  }
});

it('still names a removed cable, and links to the object where it began', async () => {
  const { server, project, office, crew, old, direction } = await openSite();
  await crew('POST', `/edit/CableConnection/${old.id}/reports`, report);
  const comments = `/muffen/${direction.muffeId}/comments`;
  await crew('POST', comments, { text: 'Zu kurz', workId: direction.id });
  project.plans.clear();
  removeCable(
    project,
    old,
    server.store.changeBy(findDemoRecord(server.store.records.users, 'login', 'office')),
    old.version,
  );

  const [listed] = ErrorReportPage.parse((await office('GET', '/error-reports')).body).items;
  // Without a replacement, the link leads to the point of the cable's first end, which is M1 for a
  // cable from M1 to M2.
  expect(listed?.object).toEqual({
    ...old.ends[0].point,
    label: expect.stringMatching(/^VK 1 Gartenweg · /),
  });
  const [comment] = (await crew('GET', comments)).body.items;
  expect(comment.workLabel).toMatch(/^VK 1 Gartenweg · .*M1/);
  // The cable's page no longer exists, so its log is shown instead.
  const log = await office('GET', `/activity?entityId=${old.id}&entityType=CableConnection`);
  expect(ActivityPage.parse(log.body).items[0]).toMatchObject({
    action: 'CONNECTION_REMOVED',
    object: { label: listed?.object.label },
  });
});

/** Starts a project with the cable from M1 to M2, and with the cable's direction at M2. */
async function openSite() {
  const site = await startDemoSite('Gartenstadt');
  // Registered before the remaining steps, so that the server is closed even if one of them
  // throws.
  onTestFinished(() => site.server.close());
  const { muffen, cables } = site.project;
  const old = findDemoRecord(cables, 'cableDesignation', 'VK 1 Gartenweg');
  const { id: muffeId, works } = findDemoRecord(muffen, 'designation', 'M2');
  // M2 has a work for each direction; the one with the cable's id is what the comments refer to.
  const { id } = found(works.find(({ cableId }) => cableId === old.id));
  const [office, crew] = [await site.signIn('office'), await site.signIn('crew1')];
  return { ...site, office, crew, old, direction: { id, muffeId } };
}

/**
 * Replaces a cable between the same two Muffen. It works only for cables that end at Muffen on
 * both sides, because the type of the ends is fixed below.
 */
async function replace(
  project: DemoSite['project'],
  office: Awaited<ReturnType<DemoSite['signIn']>>,
  { id, version, ends }: CableRecord,
  replacementDesignation: string,
) {
  const [a, b] = ends.map(({ point }) => ({ type: 'MUFFE', id: point.id, microductId: null }));
  const run = { version, mode: 'REPLACE', a, b, reason: 'Mantel beschädigt', newRole: 'INCOMING' };
  const confirmed = { reserveNewEnds: true, swapSides: false, orientationConfirmed: false };
  const input = { ...run, ...confirmed, replacementDesignation };
  const { token } = (await office('POST', `/cables/${id}/topology/preview`, input)).body;
  // Staging repeats the input of the preview together with its token, so both requests must be
  // given the same values.
  const staged = (await office('POST', `/cables/${id}/topology/stage`, { ...input, token, confirmed: true }))
    .body;
  // The staged plans are completed before the second preview, whose token then stands for the
  // finished plans.
  for (const plan of staged.plans) completeDraft(project, found(project.plans.get(plan.id)));
  const change = `/technical-changes/${staged.id}`;
  const ready = (await office('POST', `${change}/preview`, { version: staged.version })).body;
  // The token is the one from the preview of the staged change, not the earlier one from the
  // topology preview.
  const apply = { version: staged.version, token: ready.token, confirmed: true, carryUnchanged: false };
  expect(await office('POST', `${change}/apply`, apply)).toMatchObject({ status: 200 });
}
