import { QueryClient } from '@tanstack/react-query';
import { describe, expect, it } from 'vitest';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { storePlanAnswer } from './storePlanAnswer.ts';

const uuid = (digit: number) => `00000000-0000-4000-8000-00000000000${digit}`;

describe('a plan in the answer to a write', () => {
  const plan = {
    id: uuid(1),
    projectId: uuid(2),
    popId: uuid(3),
    version: 2,
    revision: 2,
    status: 'APPROVED',
    distributionConfirmed: true,
    note: null,
    active: true,
    required: 0,
    completed: 0,
    cables: [],
  };
  const list = queryKeys.reziz('popPlans', plan.popId, 1);
  const revisions = [
    { id: plan.id, status: 'DRAFT', active: false },
    { id: uuid(4), status: 'APPROVED', active: true },
  ];

  it('is shown immediately, and becomes the only active revision', async () => {
    const cache = new QueryClient();
    cache.setQueryData(list, { items: revisions, total: 2 });
    await storePlanAnswer(cache, plan);
    expect(cache.getQueryData(queryKeys.reziz('popPlan', plan.id))).toEqual(plan);
    expect(cache.getQueryData(list)).toEqual({
      items: [
        { id: plan.id, status: 'APPROVED', active: true },
        { id: uuid(4), status: 'APPROVED', active: false },
      ],
      total: 2,
    });
  });

  it('doesn’t replace the active revision while it is a draft', async () => {
    const cache = new QueryClient();
    cache.setQueryData(list, { items: revisions, total: 2 });
    await storePlanAnswer(cache, { ...plan, status: 'DRAFT', active: false });
    expect(cache.getQueryData(list)).toEqual({ items: revisions, total: 2 });
  });
});
