/*
 * Takes reserves at the Muffe M1 through the server's requests: read what is available, preview a
 * step, then confirm it with the token from the preview. Releasing a splice follows the same path.
 * The helper open supplies the view and the common body, pair chooses tubes from that view, and
 * the tests compare the answers with the plan in the server's records. Each test starts its own
 * site, because confirming a step replaces the active plan.
 */
import { randomUUID } from 'node:crypto';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { AllocationPreview, ReleasePreview, ReserveAllocation } from '../../src/core/contracts/planning.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { findActivePlan } from '../records/findPlan.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
let muffeId: string;
beforeEach(async () => {
  site = await startDemoSite('Birkenpark');
  office = await site.signIn('office');
  muffeId = findDemoRecord(site.project.muffen, 'designation', 'M1').id;
});
afterEach(() => site.server.close());

/**
 * Looks the plan up on each call, because a confirmed step puts another record in force. A plan
 * kept in a variable, such as `former` below, remains the old one.
 */
const activePlan = () => found(findActivePlan(site.project, muffeId));
const cable = (name: string) => findDemoRecord(site.project.cables, 'cableDesignation', name);
const base = () => `/muffen/${muffeId}/reserve-allocation`;

/** Reads the reserves of M1 that a KVz can use, and returns them with the common part of all request bodies. */
async function open(cabinet = 'KVz 102', cableName = 'C3') {
  const ids = {
    kvzId: findDemoRecord(site.project.kvz, 'number', cabinet).id,
    targetConnectionId: cable(cableName).id,
  };
  const answer = await office('GET', `${base()}?${new URLSearchParams(ids)}`);
  const view = ReserveAllocation.parse(answer.body);
  // The versions tie a body to the state that was read. Once the plan has been replaced, a new
  // step built on them is refused as STALE_WRITE, so it needs another call of open.
  const { projectVersion, planVersion } = view;
  const body = { ...ids, projectVersion, planVersion, requestId: randomUUID(), reason: 'Neuer KVz' };
  return { view, body };
}

/** Pairs reserves of the trunk cable with tubes of the cable to the KVz, both by their index in the lists. */
function pair({ sourceCables, targetCable }: ReserveAllocation, ...places: readonly [number, number][]) {
  // For example, [2, 1] joins the third reserve of the first source cable with the second tube of
  // the target cable.
  return places.map(([reserve, target]) => ({
    sourceTubeId: found(sourceCables[0]?.reserves[reserve]).tubeId,
    targetTubeId: found(targetCable.tubes[target]).tubeId,
  }));
}

it('splices reserves for a new KVz, and keeps all progress at the Muffe', async () => {
  const former = activePlan();
  const crew = await site.signIn('crew1');
  const begun = found(former.assignments[3]);
  await crew('POST', `/planning/tasks/${begun.id}/start`, { version: 0 });
  const { view, body } = await open();
  expect(view).toMatchObject({
    kvz: { number: 'KVz 102' },
    muffe: { designation: 'M1' },
    targetCable: { designation: 'C3', tubes: { length: 4 } },
    sourceCables: [{ designation: 'C1', reserves: { length: 22 } }],
    currentAssignments: [],
  });

  // The first and third reserve are numbers 15 and 17 of C1. Using two of the 22 reserves leaves
  // 20.
  const step = { ...body, pairs: pair(view, [0, 0], [2, 1]) };
  const preview = AllocationPreview.parse((await office('POST', `${base()}/preview`, step)).body);
  expect(preview).toMatchObject({ planRevision: 3, remainingReserves: 20 });
  expect(preview.proposed).toEqual([
    { sourceCable: 'C1', hkBd: 15, targetCable: 'C3', bd: 1, kvz: 'KVz 102' },
    { sourceCable: 'C1', hkBd: 17, targetCable: 'C3', bd: 2, kvz: 'KVz 102' },
  ]);
  // toBe compares identity, so this shows that the preview has left the same plan record active.
  expect(activePlan()).toBe(former);

  // A splice that a colleague completes after the preview stays completed.
  await crew('PATCH', `/splice-assignments/${former.assignments[4]?.id}/progress`, {
    version: 0,
    completed: true,
  });
  // Both calls carry the same requestId and token. The second must return the first answer again
  // instead of being refused as stale or splicing twice.
  const confirm = () => office('POST', `${base()}/confirm`, { ...step, token: preview.token });
  const [first, again] = [await confirm(), await confirm()];
  expect([first.status, again.status, again.body]).toEqual([200, 200, first.body]);

  const plan = activePlan();
  expect([former.status, plan.revision, plan.replacesPlanId]).toEqual(['SUPERSEDED', 3, former.id]);
  // The new plan keeps the former assignments in their order and adds the two new ones at the end,
  // which slice(0, -2) cuts off. The comparison covers both the splice begun before the preview
  // and the one completed after it.
  expect(plan.assignments.slice(0, -2).map(({ progress }) => progress)).toEqual(
    former.assignments.map(({ progress }) => progress),
  );
  expect(plan.reserves.filter(({ tubeId }) => cable('C3').tubeIds.includes(tubeId))).toHaveLength(2);
  const tasks = (await crew('GET', '/planning/tasks')).body;
  expect(tasks).toMatchObject({ completed: 5, started: 2 });
});

it('turns a splice back into reserves only if no work on it has begun', async () => {
  const { view, body } = await open('KVz 101', 'C2');
  const { assignmentId: doneId, ...done } = found(view.currentAssignments[0]);
  expect(done).toEqual({ sourceCable: 'C1', hkBd: 1, bd: 1, started: false, completed: true });
  const release = (assignmentId: string | undefined) =>
    office('POST', `${base()}/release-preview`, { ...body, assignmentId });
  expect((await release(doneId)).body.code).toBe('STALE_WRITE');

  const assignmentId = view.currentAssignments[5]?.assignmentId;
  const { token, ...shown } = ReleasePreview.parse((await release(assignmentId)).body);
  expect(shown).toEqual({ sourceCable: 'C1', hkBd: 6, targetCable: 'C2', bd: 6, kvz: 'KVz 101' });
  expect((await office('POST', `${base()}/release-confirm`, { ...body, assignmentId, token })).status).toBe(
    200,
  );
  // Reads the state again to show that both ends are free: tube 6 of C1 now leads the reserves,
  // and tube 6 of C2 can be spliced again.
  const after = (await open('KVz 101', 'C2')).view;
  expect(after.currentAssignments).toHaveLength(5);
  expect(after.sourceCables[0]?.reserves[0]?.number).toBe(6);
  expect(after.targetCable.tubes.map(({ number }) => number)).toEqual([6]);
});

it('refuses pairs that don’t fit the Muffe, the KVz or the current plan', async () => {
  const { view, body } = await open();
  const [chosen] = pair(view, [0, 0]);
  // The changes are spread last, so each case replaces just the fields it needs in an otherwise
  // valid body.
  const send = async (changes: object) =>
    (await office('POST', `${base()}/preview`, { ...body, pairs: [chosen], ...changes })).body.code;
  const [spliced] = cable('C1').tubeIds;
  const keptByCabinet = cable('C2').tubeIds[7];
  const toKvz101 = {
    kvzId: findDemoRecord(site.project.kvz, 'number', 'KVz 101').id,
    targetConnectionId: cable('C2').id,
  };
  expect([
    await send({ planVersion: body.planVersion + 1 }),
    await send({ projectVersion: body.projectVersion + 1 }),
    await send({ pairs: pair(view, [0, 0], [1, 0]) }),
    await send({ pairs: [{ ...chosen, sourceTubeId: spliced }] }),
    await send({ ...toKvz101, pairs: [{ ...chosen, targetTubeId: keptByCabinet }] }),
    await send({ targetConnectionId: cable('C5').id }),
  ]).toEqual([
    'STALE_WRITE',
    'STALE_WRITE',
    'DUPLICATE_TUBE_ALLOCATION',
    'RESERVE_NOT_AVAILABLE_AT_MUFFE',
    'KVZ_GROUP_RESERVED',
    'CONFIRMED_KVZ_CABLE_REQUIRED',
  ]);

  // Two colleagues have previewed the same step, but only the first can confirm it.
  const steps = [randomUUID(), randomUUID()].map((requestId) => ({ ...body, requestId, pairs: [chosen] }));
  const codes: unknown[] = [];
  // Both previews finish before the first confirmation, so both tokens belong to the same plan.
  // Different requestIds make the second confirmation a step of its own rather than a repetition,
  // and it fails because the first has replaced the plan. A successful answer has no code, hence
  // the undefined.
  const tokens = await Promise.all(steps.map((step) => office('POST', `${base()}/preview`, step)));
  for (const [index, step] of steps.entries()) {
    const { token } = found(tokens[index]).body;
    codes.push((await office('POST', `${base()}/confirm`, { ...step, token })).body.code);
  }
  expect(codes).toEqual([undefined, 'STALE_WRITE']);

  // The versions in the body are out of date by now as well, so the expected code shows that a
  // missing approved plan is reported first.
  activePlan().status = 'SUPERSEDED';
  expect(await send({})).toBe('APPROVED_MUFFE_PLAN_REQUIRED');
});
