import { QueryClient } from '@tanstack/react-query';
import { expect, it } from 'vitest';
import { queryKeys } from '../core/api/queryKeys.ts';
import { makeMuffePlan } from './planFixtures.ts';
import { searchPlan } from './searchPlan.ts';

it.each([
  ['gives the plan that one’s own write has led to', 5, 'Nord', { note: 'Nord', version: 5 }],
  ['leaves a colleague’s next change to be told', 7, 'Nord', { version: 5 }],
  ['finds nothing where the plan holds something else', 5, 'Süd', undefined],
])('after a lost answer to a write based on version 4, %s', async (_what, version, note, expected) => {
  const plan = makeMuffePlan({ version, note });
  const query = { queryKey: queryKeys.reziz('plan', plan.id), queryFn: async () => plan };
  const prepare = searchPlan(query, (now) => now.note === 'Nord');
  const search = await prepare(new QueryClient(), { body: { version: 4 } });
  const found = await search?.();
  if (expected) expect(found).toMatchObject(expected);
  else expect(found).toBeUndefined();
});
