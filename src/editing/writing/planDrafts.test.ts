import { expect, test, vi } from 'vitest';
import { apiPath } from '../../core/api/apiPath.ts';
import type { DraftStore } from '../forms/DraftStoreContext.ts';
import {
  discardPlanDrafts,
  listPlanDrafts,
  movePlanDrafts,
  type PlanDraft,
  readPlanStep,
} from './planDrafts.ts';

const draft = (planVersion: PlanDraft['planVersion'], ownerId = 'M1') => ({
  ownerId,
  planVersion,
  preview: 'placed',
  chosen: [7],
});

function makeDrafts(values: Readonly<Record<string, unknown>>): DraftStore {
  const keys = Object.keys(values);
  return {
    store: new Map(Object.entries(values)),
    dirty: new Map(keys.map((key) => [key, true])),
    shown: new Map(),
  };
}

test('a write updates only those drafts that are based on the same version of the plan', () => {
  const others = { older: draft(2), elsewhere: draft(3, 'M2'), unchosen: draft(undefined), form: 'typed' };
  const drafts = makeDrafts({ mine: draft(3), ...others });
  const take = vi.fn();
  drafts.shown.set('mine', take);
  movePlanDrafts(drafts, { ownerId: 'M1', from: 3, to: 4 });
  const moved = { ownerId: 'M1', planVersion: 4, preview: undefined, chosen: [7] };
  expect(Object.fromEntries(drafts.store)).toEqual({ mine: moved, ...others });
  expect(take).toHaveBeenCalledExactlyOnceWith(moved);

  expect(listPlanDrafts(drafts, 'M2')).toEqual([others.elsewhere]);
  discardPlanDrafts(drafts, 'M1');
  expect([...drafts.store.keys()]).toEqual(['elsewhere', 'form']);
  expect([...drafts.dirty.keys()]).toEqual(['elsewhere', 'form']);
});

test('reads the versions of a plan before and after a write, even if the answer isn’t a whole plan', () => {
  const save = { path: apiPath`/projects/P/planning-workspace/MUFFE/M1/save`, body: { version: null } };
  const cable = { path: apiPath`/projects/P/cables/C1`, body: { version: 5 } };
  expect(readPlanStep(save, { version: 1 }, undefined)).toEqual({ ownerId: 'M1', from: null, to: 1 });
  expect(readPlanStep(cable, { version: 6 }, undefined)).toBeUndefined();
  const plan = { ownerId: 'M1', version: 8 };
  expect(readPlanStep({ ...cable, body: { version: 7 } }, {}, plan)).toEqual({
    ownerId: 'M1',
    from: 7,
    to: 8,
  });
});
