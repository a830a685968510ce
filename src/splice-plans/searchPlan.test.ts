import { QueryClient } from '@tanstack/react-query';
import { expect, it } from 'vitest';
import { queryKeys } from '../core/api/queryKeys.ts';
import { makeMuffePlan } from './planFixtures.ts';
import { searchPlan } from './searchPlan.ts';

it.each([
  ['returns the plan if only this write has changed it', 5, 'Nord', { note: 'Nord', version: 5 }],
  [
    'returns only the write’s own version if another user has changed the plan since',
    7,
    'Nord',
    { version: 5 },
  ],
  ['returns nothing if the plan contains other values', 5, 'Süd', undefined],
])('after a lost answer to a write based on version 4, %s', async (_what, version, note, expected) => {
  const plan = makeMuffePlan({ version, note });
  const query = { queryKey: queryKeys.reziz('plan', plan.id), queryFn: async () => plan };
  const prepare = searchPlan(query, (now) => now.note === 'Nord');
  const search = await prepare(new QueryClient(), { body: { version: 4 } });
  const found = await search?.();
  if (expected) expect(found).toMatchObject(expected);
  else expect(found).toBeUndefined();
});
