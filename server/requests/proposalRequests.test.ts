/*
 * Records splice proposals in a draft of the demo project and follows how the list of conflicts
 * changes. The steps depend on their order, because each accepted proposal stays in the list that
 * the later checks read. Proposals that are refused come next, and at the end the cable is removed
 * from the draft.
 */
import { expect, it, onTestFinished } from 'vitest';
import { SpliceProposalPage } from '../../src/core/contracts/editing.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

it('records proposals in the draft of a POP, and lists the conflicts of each', async () => {
  const server = await startServer();
  onTestFinished(() => server.close());
  const office = await TestClient.signedIn(server.address, 'office');
  const site = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  // The plans come in the order of the statuses, first the draft and then the approved plan. The
  // test stops here if the demo project lacks one of them.
  const [plan, approved] = ['DRAFT', 'APPROVED'].map((status) =>
    found([...site.plans.values()].find((one) => one.ownerKind === 'Pop' && one.status === status)),
  );
  const trunk = findDemoRecord(site.cables, 'cableDesignation', 'HK 1 Bahnhofstraße');
  const foreign = findDemoRecord(site.cables, 'cableDesignation', 'VK 1 Lindenallee');
  const pathOf = (planId: string | undefined) => `/projects/${site.id}/splice-proposals/${planId}`;
  const place = { sourceTubeId: trunk.tubeIds[8], evsNumber: 2, cassetteNumber: 2, positionCode: 'A' };
  // Without changes, this sends a proposal for the ninth tube of the trunk, based on the version
  // of the draft.
  const add = (changes: object, planId = plan?.id) =>
    office.send('POST', pathOf(planId), { ...place, version: plan?.version, ...changes });
  const listConflicts = async () =>
    SpliceProposalPage.parse((await office.get(pathOf(plan?.id))).body).items.map(
      ({ conflicts }) => conflicts,
    );

  const occupied = 'EVS_POSITION_OR_TUBE_OCCUPIED';
  expect(await listConflicts()).toEqual([[occupied], []]);
  await add({ sourceKey: 'Seite 3' });
  await add({ evsNumber: 99 });
  // The latest proposal comes first: EVS 99, then "Seite 3", then the two from the demo project.
  expect(await listConflicts()).toEqual([['INVALID_EVS_POSITION'], [], [occupied], []]);
  await add({ sourceTubeId: trunk.tubeIds[6] });
  // A proposal is recorded despite its conflicts, and can have more than one.
  expect((await listConflicts())[0]).toEqual(['TUBE_ALREADY_ALLOCATED', 'EVS_POSITION_OCCUPIED']);

  const count = site.proposals.size;
  // None of these is recorded, so they can run at the same time. They have an old version, a
  // sourceKey that is already in use, a tube of another cable, and a plan that is already
  // approved.
  const refused = await Promise.all([
    add({ version: 0 }),
    add({ sourceKey: 'Seite 3' }),
    add({ sourceTubeId: foreign.tubeIds[0] }),
    add({}, approved?.id),
  ]);
  expect(refused.map(({ body }) => body.code)).toEqual([
    'STALE_WRITE',
    'CONFLICT',
    'INVALID_TUBE_MAPPING',
    'PLAN_IMMUTABLE',
  ]);
  expect(site.proposals.size).toBe(count);

  const path = `/projects/${site.id}/pop-splice-plans/${plan?.id}/cables/${trunk.id}`;
  expect((await office.send('DELETE', path, { version: plan?.version })).status).toBe(200);
  // All proposals except the one that is already closed.
  const lost = (await listConflicts()).filter(([code]) => code === 'INVALID_TUBE_MAPPING');
  // The list has five proposals, two from the demo project and three from this test. One is
  // closed, which leaves four.
  expect(lost).toHaveLength(4);
});
