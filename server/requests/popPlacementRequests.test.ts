/*
 * Drives the placement of cables at a POP over HTTP, and checks the answers together with the
 * records that the server holds. The requests follow one path: a preview returns a token, and a
 * save repeats the same input with that token. stepFor builds such a body from the draft and the
 * cable version as they are at the time of the call, so a body that was built before another
 * change is out of date. Some cases are set up by writing straight to the records.
 */
import { randomUUID } from 'node:crypto';
import { afterEach, beforeEach, expect, it } from 'vitest';
import {
  AutoAssignPreview,
  EvsOptionsWindow,
  PlacementPreview,
  PopWorkspace,
  WorkspaceSaved,
} from '../../src/core/contracts/networkPlanning.ts';
import { PopSplicePlan } from '../../src/core/contracts/splicePlans.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { findActivePlan, findDraft } from '../records/findPlan.ts';
import type { CableRecord, PopRecord } from '../records/network.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
let pop: PopRecord;
/** The cable has eight HK-Bd, and its KVz uses the first six. At P2, EVS 2 has six free positions. */
let cable: CableRecord;
beforeEach(async () => {
  site = await startDemoSite('Birkenpark');
  office = await site.signIn('office');
  pop = findDemoRecord(site.project.pops, 'designation', 'P2');
  cable = findDemoRecord(site.project.cables, 'cableDesignation', 'C6');
});
afterEach(() => site.server.close());

const workspace = () => `/planning-workspace/POP/${pop.id}`;

/** The request body for the given tubes of the cable, based on the current plan. */
function stepFor(groups: readonly number[], selection: object = {}, changes: object = {}) {
  // Without a draft, planId and version are both null, which tells the server that the user has
  // seen no draft. The selection and changes are spread last, so a test can replace any single
  // value of a body that is otherwise valid.
  const plan = findDraft(site.project, pop.id);
  return {
    planId: plan?.id ?? null,
    version: plan?.version ?? null,
    requestId: randomUUID(),
    popSelection: {
      connectionId: cable.id,
      cableVersion: cable.version,
      activeTubeIds: groups.map((number) => found(cable.tubeIds[number - 1])),
      evsNumbers: [2],
      confirmAllReserve: false,
      ...selection,
    },
    evsChoices: [],
    ...changes,
  };
}

it('lists a range of EVS numbers, together with the EVS that were chosen before', async () => {
  const read = async (query: string) => (await office('GET', `${workspace()}/evs-options?${query}`)).body;
  // The window ends at 1 + 6 - 1 = 6, so the next one starts at 7. An empty list of numbers adds
  // no options.
  const first = EvsOptionsWindow.parse(await read('from=1&pageSize=6&numbers='));
  expect([first.to, first.nextFrom, first.options.map(({ number }) => number)]).toEqual([
    6,
    7,
    [1, 2, 3, 4, 5, 6],
  ]);
  // Only two numbers are left from here to the maximum, although 24 are requested, so there is no
  // next window. EVS 2 and 5 lie outside the window but are still listed, in the order of their
  // numbers.
  const last = EvsOptionsWindow.parse(await read(`from=${first.maximumNumber - 1}&pageSize=24&numbers=2,5`));
  expect(last.nextFrom).toBe(null);
  expect(last.options.map(({ number }) => number)).toEqual([2, 5, last.to - 1, last.to]);
  expect(await read('from=0&pageSize=6')).toMatchObject({ code: 'VALIDATION_ERROR' });
});

it('plans a cable at a POP without a plan, and approves the new plan', async () => {
  // The position of tube 2 is chosen by hand, so only tubes 1 and 3 are placed automatically. They
  // get 1A and 1B in EVS 2 although EVS 5 comes first in the request, so the order of evsNumbers
  // doesn't decide which EVS is filled first.
  const byHand = { sourceTubeId: cable.tubeIds[1], evsNumber: 5, cassetteNumber: 2, code: 'B' };
  const step = stepFor([1, 2, 3], { evsNumbers: [5, 2] }, { evsChoices: [byHand] });
  const { token, ...preview } = PlacementPreview.parse(
    (await office('POST', `${workspace()}/preview`, step)).body,
  );
  expect(
    preview.items.map(({ group, ...slot }) => [group, slot.evsNumber, slot.cassetteNumber, slot.code]),
  ).toEqual([
    [1, 2, 1, 'A'],
    [2, 5, 2, 'B'],
    [3, 2, 1, 'B'],
  ]);
  // Three of the eight tubes are active, so tubes 4 to 8 become reserves. They are the five
  // reserves that the workspace contains after the save.
  expect(preview.reserveTubeIds).toEqual(cable.tubeIds.slice(3));
  // The preview works on a copy, so the project must still have no draft.
  expect(findDraft(site.project, pop.id)).toBeUndefined();

  // Both saves send the same requestId. The second must return the answer of the first, and must
  // neither place the tubes twice nor fail because the plan now exists.
  const save = () => office('POST', `${workspace()}/save`, { ...step, evsToken: token });
  const [first, again] = [await save(), await save()];
  const saved = WorkspaceSaved.parse(first.body);
  expect([again.body, saved.validation]).toEqual([first.body, expect.objectContaining({ valid: true })]);
  const { plan, assignments, reserves } = PopWorkspace.parse((await office('GET', workspace())).body);
  expect([plan?.version, assignments.length, reserves.length]).toEqual([saved.version, 3, 5]);
  expect(findDemoRecord(site.project.evs, 'number', 5).occupancyConfirmedAt).not.toBe(null);

  const approval = { planId: plan?.id, version: saved.version, requestId: randomUUID() };
  expect((await office('POST', `${workspace()}/approve`, approval)).status).toBe(200);
  // The approval turns the draft into the active plan, so it has to be looked up with
  // findActivePlan from here on.
  expect(findActivePlan(site.project, pop.id)?.assignments).toHaveLength(3);
});

it('changes nothing when it refuses to place a cable', async () => {
  // The records are compared as text, because a change would be made in the same objects, and a
  // list of references would then still equal itself.
  const before = JSON.stringify([...site.project.plans, ...site.project.evs]);
  const send = async (path: string, body: object) =>
    (await office('POST', `${workspace()}/${path}`, body)).body;
  const codeOf = async (...step: Parameters<typeof stepFor>) =>
    (await send('preview', stepFor(...step))).code;
  const kvzPlan = cable.kvzPlan;
  // In this order: no active tube without confirming that all are reserve, tube 7 although the KVz
  // uses only the first six, another cable version, an EVS that can't take the tube, and a plan
  // that doesn't exist.
  expect([
    await codeOf([]),
    await codeOf([7]),
    await codeOf([1], { cableVersion: cable.version + 1 }),
    await codeOf([1], { evsNumbers: [3] }),
    await codeOf([1], {}, { planId: randomUUID(), version: 0 }),
  ]).toEqual([
    'CONFIRM_ALL_RESERVE',
    'KVZ_GROUP_RESERVED',
    'STALE_WRITE',
    'EVS_POSITION_OCCUPIED',
    'STALE_WRITE',
  ]);
  cable.kvzPlan = null;
  expect(await codeOf([1])).toBe('KVZ_PLAN_REQUIRED');
  // Without the plan of the KVz, the preview below would be refused and would return no token.
  cable.kvzPlan = kvzPlan;

  // A save needs the token of its preview, and must contain the same choices.
  const step = stepFor([1], { evsNumbers: [5] });
  const { token } = await send('preview', step);
  const other = stepFor([1, 2], { evsNumbers: [5] });
  // The first save contains no token. The second has the token of a preview for tube 1, but
  // activates tubes 1 and 2.
  expect([(await send('save', step)).code, (await send('save', { ...other, evsToken: token })).code]).toEqual(
    ['STALE_WRITE', 'STALE_WRITE'],
  );
  expect(JSON.stringify([...site.project.plans, ...site.project.evs])).toBe(before);
});

it('refuses to create the first plan if a colleague has already created one', async () => {
  // Both bodies are built before anything is saved, so both say that there is no draft.
  const steps = [stepFor([1]), stepFor([1, 2])];
  // Requests the preview at once, but returns the save as a function. This way both previews are
  // finished before the first save runs, as with two people who work at the same time.
  const save = async (step: object) => {
    const { token } = (await office('POST', `${workspace()}/preview`, step)).body;
    return () => office('POST', `${workspace()}/save`, { ...step, evsToken: token });
  };
  const [first, second] = await Promise.all(steps.map(save));
  // The elements of the array are evaluated in order, so the first save has finished before the
  // second is sent.
  expect([(await first?.())?.status, (await second?.())?.body.code]).toEqual([200, 'STALE_WRITE']);
});

it('places a cable with 2,048 tubes in one request', async () => {
  const { project } = site;
  const tubeIds = Array.from({ length: 2048 }, (_, index) => {
    const tube = {
      id: randomUUID(),
      cableId: cable.id,
      number: index + 1,
      rezizCount: 12,
      designation: null,
    };
    project.tubes.set(tube.id, tube);
    return tube.id;
  });
  Object.assign(cable, { tubeIds, rezizCount: 2048 * 12, kvzPlan: null });
  // A cable to a KVz is refused while the KVz has no plan, so the second end is moved to a Muffe.
  cable.ends[1].point = { kind: 'Muffe', id: findDemoRecord(project.muffen, 'designation', 'M1').id };
  // With six positions in each EVS, 342 EVS give 2,052 positions, enough for 2,048 tubes. With 341
  // there would be only 2,046.
  const evsNumbers = Array.from({ length: 342 }, (_, index) => 100 + index);
  const groups = tubeIds.map((_, index) => index + 1);
  const step = stepFor(groups, { evsNumbers });
  const preview = PlacementPreview.parse((await office('POST', `${workspace()}/preview`, step)).body);
  // All positions from the preview are sent back as choices made by hand, so the body contains
  // each tube twice and must still fit the size limit. As the input is now different, it needs a
  // preview and a token of its own.
  const evsChoices = preview.items.map(({ group: _, ...choice }) => choice);
  const withHands = { ...step, evsChoices };
  const { token } = (await office('POST', `${workspace()}/preview`, withHands)).body;
  const saved = await office('POST', `${workspace()}/save`, { ...withHands, evsToken: token });
  expect(saved.status).toBe(200);
  expect(findDraft(project, pop.id)?.assignments).toHaveLength(2048);
});

it('assigns the tubes of a draft automatically, and saves only what the preview has shown', async () => {
  const plan = PopSplicePlan.parse((await office('POST', `/pops/${pop.id}/splice-plans`, {})).body);
  const included = await office('PUT', `/pop-splice-plans/${plan.id}/cables/${cable.id}`, { version: 0 });
  const byHand = { sourceTubeId: cable.tubeIds[2], evsNumber: 2, cassetteNumber: 1, code: 'A' };
  // Only tube 3 has a position. The other choices name just the tube and leave its position to the
  // server.
  const choices = cable.tubeIds.map((sourceTubeId, index) => (index === 2 ? byHand : { sourceTubeId }));
  const body = { version: included.body.version, choices };
  const send = (step: string, input: object) =>
    office('POST', `/pop-splice-plans/${plan.id}/auto-assign/${step}`, input);
  // The choices include tubes 7 and 8, but the KVz uses only the first six until its plan is
  // replaced below.
  expect((await send('preview', body)).body.code).toBe('KVZ_GROUP_RESERVED');

  cable.kvzPlan = { version: 1, activeGroups: [1, 2, 3, 4, 5, 6, 7, 8] };
  const first = AutoAssignPreview.parse((await send('preview', body)).body);
  // Tube 3 keeps 2.1A, so tube 1 starts at 2.1B. Tubes 2, 4, 5 and 6 take the rest of EVS 2, and
  // tubes 7 and 8 continue in EVS 5.
  expect(
    first.items.map(({ evsNumber, cassetteNumber, code }) => `${evsNumber}.${cassetteNumber}${code}`),
  ).toEqual(['2.1B', '2.2A', '2.1A', '2.2B', '2.3A', '2.3B', '5.1A', '5.1B']);
  // The evsId is null where the EVS doesn't exist yet, here for the two tubes in EVS 5.
  expect(first.items.map(({ evsId }) => evsId === null)).toEqual([...Array(6).fill(false), true, true]);

  // EVS 5 is now taken by another POP, so the last two tubes would get other positions than in the preview.
  const elsewhere = findDemoRecord(site.project.pops, 'designation', 'P1');
  await office('POST', `/pops/${elsewhere.id}/evs`, { number: 5, note: null });
  // Each save gets a new requestId, so that the second isn't taken for a repetition of the first.
  const save = ({ token }: AutoAssignPreview) => send('save', { ...body, token, requestId: randomUUID() });
  expect((await save(first)).body.code).toBe('STALE_WRITE');
  const second = AutoAssignPreview.parse((await send('preview', body)).body);
  expect(second.items.at(-1)?.evsNumber).toBe(6);
  expect(PopSplicePlan.parse((await save(second)).body).required).toBe(8);
});
