import { expect, it } from 'vitest';
import type { WorkObject } from '../../core/contracts/work.ts';
import { buildBoardRows, type HeldObject } from './buildBoardRows.ts';

const free: WorkObject = { id: 'a', kind: 'Kvz', label: 'a', status: 'ACTIVE', progress: { percent: 0 } };
const claimed: WorkObject = { ...free, assignee: { id: 'me', name: 'Me' }, assignmentVersion: 1 };
const freed: WorkObject = { ...free, assignmentVersion: 2 };

/** `answer` is undefined until the server has reported the state of an object that has left its list. */
function draw(answer?: WorkObject, held?: HeldObject): string {
  return buildBoardRows([free], answer ? [answer] : [], held ? [held] : [])
    .map(({ object, isCurrent, isSaving }) =>
      [object.assignee ? 'taken' : 'free', !isCurrent && '?', isSaving && '…'].filter(Boolean).join(''),
    )
    .join();
}

it.each<[string, HeldObject['outcome'] | undefined, WorkObject | undefined, string]>([
  ['taken by a colleague', undefined, claimed, 'taken'],
  ['being claimed', 'sending', free, 'taken…'],
  ['released by a colleague before the claim is answered', 'sending', freed, 'free'],
  ['claimed, after an answer that is older than the claim', 'saved', free, 'taken'],
  ['claimed, and no longer in the filtered list', 'saved', undefined, 'taken'],
  ['claimed, and released by a colleague since', 'saved', freed, 'free'],
])('shows the current assignment of an object that is %s', (_, outcome, answer, shown) => {
  expect(draw(answer, outcome && { object: claimed, outcome })).toBe(shown);
});

it('after a refused change, offers an object only once the server has reported its state', () => {
  const held = { object: free, outcome: 'refused' } as const;
  expect(draw(undefined, held)).toBe('free?');
  expect(draw(free, held)).toBe('free');
  expect(draw(claimed, held)).toBe('taken');
});
