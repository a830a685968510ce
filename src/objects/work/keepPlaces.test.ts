import { expect, it } from 'vitest';
import type { WorkObject } from '../../core/contracts/work.ts';
import { type HeldObject, keepPlaces } from './keepPlaces.ts';

const [a, b, c, d] = ['a', 'b', 'c', 'd'].map(
  (id): WorkObject => ({ id, kind: 'Kvz', label: id, status: 'ACTIVE', progress: { percent: 0 } }),
) as [WorkObject, WorkObject, WorkObject, WorkObject];
const claimed: WorkObject = { ...b, assignee: { id: 'me', name: 'Me' }, assignmentVersion: 1 };

function draw(listed: readonly WorkObject[], held: HeldObject, ...carriedOff: WorkObject[]): string {
  return keepPlaces(listed, [held], carriedOff)
    .map(({ object, isCurrent, isSaving }) =>
      [object.id, object.assignee && '!', !isCurrent && '?', isSaving && '…'].filter(Boolean).join(''),
    )
    .join(' ');
}

it('leaves a claimed object where it was claimed, whatever the list becomes', () => {
  const held = { index: 1, object: claimed } as const;
  expect(draw([a, b, c], { ...held, outcome: 'sending' })).toBe('a b!… c');
  // The filter "unassigned" has dropped it.
  expect(draw([a, c], { ...held, outcome: 'saved' })).toBe('a b! c');
  // The order "last change" has put it first, and a new one came in.
  expect(draw([claimed, d, a, c], { ...held, outcome: 'saved' })).toBe('d b! a c');
  // A colleague has freed it since.
  expect(draw([a, { ...b, assignmentVersion: 2 }, c], { ...held, outcome: 'saved' })).toBe('a b c');
});

it('shows what a poll brings instead, also while the claim is still on its way', () => {
  const taken = { ...claimed, assignee: null, assignmentVersion: 2 };
  expect(draw([a, taken, c], { index: 1, object: claimed, outcome: 'sending' })).toBe('a b c');
  // This one began before the claim arrived.
  expect(draw([a, b, c], { index: 1, object: claimed, outcome: 'saved' })).toBe('a b! c');
});

it('asks what became of an object that the list no longer names', () => {
  const refused = { index: 1, object: b, outcome: 'refused' } as const;
  // A colleague may have got it first, or the order has put it on another page.
  expect(draw([a, c], refused)).toBe('a b? c');
  expect(draw([a, c], refused, claimed)).toBe('a b! c');
  expect(draw([a, c], refused, b)).toBe('a b c');
  const saved = { index: 1, object: claimed, outcome: 'saved' } as const;
  expect(draw([a, c], saved, { ...b, assignmentVersion: 2 })).toBe('a b c');
});
