import { expect, test } from 'vitest';
import { createWorkCache } from './createWorkCache.ts';

function openWindow({ vaultUserId = '', tab = {} as Record<string, string> } = {}) {
  const stored = new Map(Object.entries(tab));
  const events = new EventTarget();
  const raised: string[] = [];
  events.addEventListener('nrv:work-cache-cleared', ({ type }) => raised.push(type));
  const state = { vaultUserId, raised, tabKeys: () => [...stored.keys()] };
  const cache = createWorkCache({
    layer: {
      events,
      getVaultUserId: () => state.vaultUserId,
      lockVault: (broadcast) => {
        raised.push(broadcast ? 'locked everywhere' : 'locked here');
        state.vaultUserId = '';
      },
    },
    getTabStorage: () => ({
      length: stored.size,
      key: (index) => [...stored.keys()][index] ?? null,
      removeItem: (key) => stored.delete(key),
    }),
  });
  return { ...cache, state };
}

test('returns nothing that was cached for another user', () => {
  const { readWorkCache, writeWorkCache } = openWindow();
  writeWorkCache('overview.site', 'ann', { total: 3 });
  expect(readWorkCache('overview.site', 'ann')).toEqual({ total: 3 });
  expect(readWorkCache('overview.site', 'ben')).toBeUndefined();
});

test.each([
  ['the first user, with a closed vault', '', [], 'ann', false],
  ['the same user again', 'ann', ['ann'], 'ann', false],
  ['another user', '', ['ann'], 'ben', true],
  ['the first user, while another user’s vault is open', 'ben', [], 'ann', true],
])('clears the cache only if the user has changed: %s', (_, vaultUserId, before, userId, hasChanged) => {
  const { setWorkCacheUser, readWorkCache, writeWorkCache, state } = openWindow({ vaultUserId });
  for (const earlier of before) setWorkCacheUser(earlier);
  writeWorkCache('key', userId, 'kept');
  expect(setWorkCacheUser(userId)).toBe(hasChanged);
  expect(state.raised).toEqual(hasChanged ? ['locked everywhere', 'nrv:work-cache-cleared'] : []);
  expect(readWorkCache('key', userId)).toBe(hasChanged ? undefined : 'kept');
  expect(setWorkCacheUser(userId), 'the new user is known now').toBe(false);
});

test('clearing the cache keeps unsent checklist items of older builds and unrelated entries', () => {
  const { clearWorkCache, state } = openWindow({
    tab: { 'nrv.work.filter': '1', 'nrv.work.queue.site': '[]', 'nrv.work.object': '2', other: '3' },
  });
  clearWorkCache();
  expect(state.tabKeys()).toEqual(['nrv.work.queue.site', 'other']);
});

test('clears the cache even if the browser blocks storage', () => {
  const events = new EventTarget();
  const cache = createWorkCache({
    layer: { events, getVaultUserId: () => '', lockVault: () => {} },
    getTabStorage: () => {
      throw new DOMException('denied', 'SecurityError');
    },
  });
  let isCleared = false;
  events.addEventListener('nrv:work-cache-cleared', () => {
    isCleared = true;
  });
  cache.clearWorkCache();
  expect(isCleared).toBe(true);
});
