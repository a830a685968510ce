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
  ['claimed, which is on its way', 'sending', free, 'taken…'],
  ['claimed and freed by a colleague, before the claim is answered', 'sending', freed, 'free'],
  ['claimed, and an answer from before that', 'saved', free, 'taken'],
  ['claimed, and carried off by the filter', 'saved', undefined, 'taken'],
  ['claimed, and freed by a colleague since', 'saved', freed, 'free'],
])('shows an object that is %s', (_, outcome, answer, shown) => {
  expect(draw(answer, outcome && { object: claimed, outcome })).toBe(shown);
});

it('after a refused change, offers an object only once the server has reported its state', () => {
  const held = { object: free, outcome: 'refused' } as const;
  expect(draw(undefined, held)).toBe('free?');
  expect(draw(free, held)).toBe('free');
  expect(draw(claimed, held)).toBe('taken');
});
