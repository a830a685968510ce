/*
 * Checks how the office creates KVz, Schächte and Muffen by hand in a demo project. The tests send
 * requests, then look into the running server's own records to see what was stored beyond the
 * answer. The site is started once, so what one test creates is still there for the next.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { found } from '../Refusal.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
beforeAll(async () => {
  site = await startDemoSite('Erlengrund');
  office = await site.signIn('office');
});
afterAll(() => site.server.close());

it('creates a KVz, and refuses a second one with the same number', async () => {
  const input = { number: 'KVz 1', address: 'Erlenweg 1', plannedCassettes: 10, note: 'Neben der Garage' };
  const first = await office('POST', '/manual/kvz', input);
  expect(first).toMatchObject({ status: 200, body: { number: 'KVz 1', plannedCassettes: 10 } });
  expect(site.project.kvz.get(`${first.body.id}`)).toMatchObject({ note: 'Neben der Garage' });
  // The same input is sent again, so the number is already taken and the answer is a conflict.
  expect(await office('POST', '/manual/kvz', input)).toMatchObject({
    status: 409,
    body: { code: 'CONFLICT' },
  });
});

it('places a Muffe in the Schacht with the given number, or in an internal one if there is no number', async () => {
  const schacht = await office('POST', '/manual/schachts', {
    address: 'Erlenweg 3',
    number: 'S-1',
    note: null,
  });
  // The given input is spread last and overrides the defaults, so each call names just what
  // matters to it. The stored record is returned because the assertions need its Schacht and its
  // id.
  const create = async (input: object) => {
    const body = { address: 'Erlenweg 5', designation: 'M1', note: null, schachtNote: null, ...input };
    const answer = await office('POST', '/manual/muffen', body);
    expect(answer.status).toBe(200);
    return found(site.project.muffen.get(`${answer.body.id}`));
  };
  const byNumber = await create({ schachtNumber: 'S-1', schachtNote: 'Deckel klemmt', note: 'Links' });
  const byId = await create({ schachtId: schacht.body.id, designation: 'M2' });
  expect([byNumber.schachtId, byId.schachtId]).toEqual([schacht.body.id, schacht.body.id]);
  const comments = [...site.project.comments.values()].filter(({ objectId }) => objectId === byNumber.id);
  // Both notes become comments on the Muffe, the one about the Schacht first.
  expect(comments.map(({ text }) => text)).toEqual(['Deckel klemmt', 'Links']);

  const places = [await create({}), await create({}), await create({ schachtNumber: 'S-2' })];
  const numbers = places.map(({ schachtId }) => site.project.schachts.get(schachtId)?.number);
  expect(numbers).toEqual([expect.stringMatching(/^INTERNAL-/), expect.stringMatching(/^INTERNAL-/), 'S-2']);
  // Three different numbers prove that the two Muffen without a Schacht number don't share one
  // internal Schacht.
  expect(new Set(numbers).size).toBe(3);
});
