import { environmentManager, QueryClient, QueryObserver } from '@tanstack/react-query';
import { expect, onTestFinished, test, vi } from 'vitest';
import { ApiError } from '../../core/api/ApiError.ts';
import { queryFamily, queryKeys } from '../../core/api/queryKeys.ts';
import type { AuthSession } from '../../core/contracts/accounts.ts';
import { crewUser } from '../../core/contracts/userFixtures.ts';
import { buildIdentity } from '../../offline/accounts/identityLease.ts';
import { createSessionKeeper } from './createSessionKeeper.ts';
import { sessionQuery } from './sessionQuery.ts';

const user = { ...crewUser, offlineVerifiedAt: 1_000_000 };
const session: AuthSession = { user, csrfToken: 'crew-token' };

test('switches the device to the confirmed user and renews the offline identity', async () => {
  const { keeper, offlineLayer } = openWindow();
  offlineLayer.getVaultIdentity.mockReturnValue(buildIdentity({ ...user, offlineVerifiedAt: 0 }, 0));
  offlineLayer.writeIdentityLease.mockRejectedValue(new Error('OFFLINE_QUOTA'));

  expect(await keeper.check()).toEqual(session);
  expect(offlineLayer.switchDeviceSession).toHaveBeenCalledWith(user.id);
  expect(offlineLayer.writeIdentityLease).toHaveBeenCalledWith(user);
});

test('ignores the answer to a session check that was in flight during a sign-out', async () => {
  const { keeper, server, offlineLayer, cache } = openWindow();
  let answer = (_: unknown) => {};
  server.apiFetch.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));

  const check = expect(keeper.check()).rejects.toThrow();
  await expect.poll(() => server.apiFetch).toHaveBeenCalled();
  keeper.end();
  answer(session);
  await check;

  expect(server.setCsrfToken.mock.calls).toEqual([['']]);
  expect(offlineLayer.switchDeviceSession).not.toHaveBeenCalled();
  expect(cache.getQueryData(queryKeys.session())).toBeNull();
});

test('keeps a user signed in who signs in before an earlier session check is refused', async () => {
  const { keeper, server, cache } = openWindow();
  let refuse = (_: unknown) => {};
  server.apiFetch.mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)));

  const check = expect(keeper.check()).rejects.toThrow();
  await expect.poll(() => server.apiFetch).toHaveBeenCalled();
  await keeper.begin(session);
  refuse(new ApiError(401, 'UNAUTHORIZED'));
  await check;

  expect(cache.getQueryData(queryKeys.session())).toEqual(session);
});

test('ends the session on the server, too, if the user has signed out on the device', async () => {
  const { keeper, server, offlineLayer } = openWindow();
  offlineLayer.hasDeviceLogout.mockResolvedValue(true);

  await expect(keeper.check()).rejects.toMatchObject({ status: 401, code: 'OFFLINE_LOGIN_REQUIRED' });
  expect(server.apiFetch).toHaveBeenLastCalledWith(
    '/auth/logout',
    expect.objectContaining({ method: 'POST', headers: { 'X-CSRF-Token': 'crew-token' } }),
  );
});

test('checks the session soon after a lost answer, and rarely after minutes without any answer', async () => {
  vi.useFakeTimers();
  environmentManager.setIsServer(() => false);
  onTestFinished(() => {
    vi.useRealTimers();
    environmentManager.setIsServer(() => true);
  });
  const { keeper, server, cache } = openWindow();
  const askedAt: number[] = [];
  const start = Date.now();
  server.apiFetch.mockImplementation(async () => {
    askedAt.push((Date.now() - start) / 1000);
    if (askedAt.length !== 1) throw new ApiError(0, 'NETWORK_ERROR');
    return session;
  });
  await cache.prefetchQuery(sessionQuery(keeper));
  onTestFinished(new QueryObserver(cache, sessionQuery(keeper)).subscribe(() => {}));
  await vi.advanceTimersByTimeAsync(500_000);
  expect(askedAt.slice(0, 6)).toEqual([0, 60, 63, 73, 83, 93]);
  expect(askedAt.slice(-3)).toEqual([353, 413, 473]);
});

test('refetches the shown data after the user has set back a clock that was ahead', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-03-10T08:00:00Z') });
  onTestFinished(() => void vi.useRealTimers());
  const { keeper, cache } = openWindow();
  const fetchProjects = vi.fn().mockResolvedValue([]);
  const projects = { queryKey: queryFamily('projects'), queryFn: fetchProjects, staleTime: 30_000 };
  onTestFinished(new QueryObserver(cache, projects).subscribe(() => {}));
  await keeper.check();
  expect(fetchProjects).toHaveBeenCalledTimes(1);

  vi.setSystemTime('2026-03-02T08:00:00Z');
  await keeper.check();
  await keeper.check();
  expect(fetchProjects).toHaveBeenCalledTimes(2);
});

test('ignores the answer to a session check that was in flight when another window signed a user in', async () => {
  const { keeper, server, offlineLayer, cache } = openWindow();
  let answer = (_: unknown) => {};
  server.apiFetch.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const stop = new QueryObserver(cache, sessionQuery(keeper)).subscribe(() => {});
  onTestFinished(stop);
  void cache.refetchQueries({ queryKey: queryKeys.session() });
  await expect.poll(() => server.apiFetch).toHaveBeenCalledOnce();

  const next = { user: { ...user, id: '10000000-0000-4000-8000-000000000002' }, csrfToken: 'next' };
  server.apiFetch.mockResolvedValue(next);
  await keeper.checkAnew();
  answer(session);
  await new Promise((resolve) => setTimeout(resolve));
  expect(offlineLayer.switchDeviceSession.mock.calls).toEqual([[next.user.id]]);
  expect(cache.getQueryData(queryKeys.session())).toEqual(next);
});

test('keeps a user signed in who signs in while the previous user’s sign-out is in flight', async () => {
  const { keeper, server, cache } = openWindow();
  let answer = (_: unknown) => {};
  server.apiFetch.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));

  const signOut = keeper.signOut('somebody else');
  await expect.poll(() => server.apiFetch).toHaveBeenCalled();
  keeper.end();
  await keeper.begin(session);
  answer({});

  expect(await signOut).toBe(false);
  expect(cache.getQueryData(queryKeys.session())).toEqual(session);
});

test('signs the user out in this window even if the session has already ended on the server', async () => {
  const { keeper, server, cache } = openWindow();
  await keeper.begin(session);
  server.apiFetch.mockImplementationOnce(async () => {
    keeper.end(); // As `useSession` does when a request is refused with 401.
    throw new ApiError(401, 'UNAUTHORIZED');
  });
  expect(await keeper.signOut(user.id)).toBe(true);
  expect(cache.getQueryData(queryKeys.session())).toBeNull();
});

test.each([
  ['the page of a hotspot', new SyntaxError('Unexpected token <'), 0],
  ['the error page of a gateway', new ApiError(403, 'SERVER_ERROR', undefined, false), 0],
  ['a refusal by the server', new ApiError(403, 'FORBIDDEN'), 403],
  ['the end of the session', new ApiError(401, 'SERVER_ERROR', undefined, false), 401],
  ['a rate limit', new ApiError(429, 'RATE_LIMITED', 15_000, false), 429],
])('a session check fails with the right status after %s', async (_, failure, status) => {
  const { keeper, server } = openWindow();
  server.apiFetch.mockRejectedValueOnce(failure);

  await expect(keeper.check()).rejects.toMatchObject({ status });
});

test.each([
  [new Error('OFFLINE_SCHEMA_BLOCKED'), 'OFFLINE_SCHEMA_BLOCKED'],
  [new DOMException('Internal error opening backing store', 'UnknownError'), 'WORK_STORAGE_UNAVAILABLE'],
])('reports why the device can’t store the sign-in, and signs nobody in: %s', async (failure, code) => {
  const { keeper, offlineLayer, cache } = openWindow();
  offlineLayer.clearDeviceLogout.mockRejectedValue(failure);

  await expect(keeper.begin(session)).rejects.toMatchObject({ code });
  expect(cache.getQueryData(queryKeys.session())).toBeUndefined();
});

test('removes the previous user’s data from the query cache when another user signs in', async () => {
  const { keeper, workCache, cache } = openWindow();
  cache.setQueryData(queryFamily('projects'), ['of somebody else']);

  await keeper.begin(session);
  expect(cache.getQueryData(queryFamily('projects'))).toBeUndefined();
  expect(cache.getQueryData(queryKeys.session())).toEqual(session);

  cache.setQueryData(queryFamily('projects'), ['of somebody else']);
  workCache.setWorkCacheUser.mockReturnValue(true);
  await keeper.check();
  expect(cache.getQueryData(queryFamily('projects'))).toBeUndefined();
});

function openWindow() {
  const cache = new QueryClient();
  const server = { apiFetch: vi.fn().mockResolvedValue(session), setCsrfToken: vi.fn() };
  const offlineLayer = {
    clearDeviceLogout: vi.fn().mockResolvedValue(undefined),
    getVaultIdentity: vi.fn(),
    hasDeviceLogout: vi.fn().mockResolvedValue(false),
    logoutDevice: vi.fn().mockResolvedValue(undefined),
    markServerReachable: vi.fn(),
    switchDeviceSession: vi.fn().mockResolvedValue(undefined),
    tellSessionChange: vi.fn(),
    writeIdentityLease: vi.fn().mockResolvedValue(undefined),
  };
  const workCache = { clearWorkCache: vi.fn(), setWorkCacheUser: vi.fn().mockReturnValue(false) };
  const keeper = createSessionKeeper({ cache, server, offlineLayer, workCache });
  return { keeper, cache, server, offlineLayer, workCache };
}
