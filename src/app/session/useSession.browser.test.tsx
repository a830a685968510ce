import { onlineManager, QueryClient, QueryClientProvider, useQuery } from '@tanstack/react-query';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { ApiError } from '../../core/api/ApiError.ts';
import { queryFamily, queryKeys } from '../../core/api/queryKeys.ts';
import { CREW } from '../../offline/testing/createTestServer.ts';
import { renderWithLayer } from '../../offline/testing/renderWithLayer.tsx';
import type { SessionKeeper } from './createSessionKeeper.ts';
import { sessionQuery } from './sessionQuery.ts';
import { useSession } from './useSession.ts';

afterEach(() => onlineManager.setOnline(true));

const keeper: SessionKeeper = {
  check: () => Promise.reject(new ApiError(0, 'NETWORK_ERROR')),
  getPauseMs: () => 60_000,
  checkAnew: async () => {},
  handOver: () => {},
  begin: async () => {},
  end: () => {},
  signOut: async () => true,
};

test('shows data that is read from the device while the server is unreachable', async () => {
  const cache = new QueryClient();
  await cache.prefetchQuery(sessionQuery(keeper));

  renderWithLayer(
    <QueryClientProvider client={cache}>
      <Page keeper={keeper} />
    </QueryClientProvider>,
  );
  await expect.element(page.getByText('from the device')).toBeVisible();
});

test('sets the next user’s CSRF token only after the previous user’s form has been replaced', async () => {
  const cache = new QueryClient();
  const sessionOf = (name: string) => ({ user: { ...CREW, id: name, name }, csrfToken: `token of ${name}` });
  const shownAtHandOver: string[] = [];
  const handOver = (token: string) => shownAtHandOver.push(`${token}: ${document.body.textContent.trim()}`);
  const check = vi.fn().mockResolvedValueOnce(sessionOf('Jonas')).mockResolvedValue(sessionOf('Oleg'));
  const ownKeeper = { ...keeper, check, handOver };
  await cache.prefetchQuery(sessionQuery(ownKeeper));
  renderWithLayer(
    <QueryClientProvider client={cache}>
      <FormOf keeper={ownKeeper} />
    </QueryClientProvider>,
  );
  await expect.element(page.getByText('form of Jonas')).toBeVisible();
  await cache.refetchQueries();
  await expect.element(page.getByText('form of Oleg')).toBeVisible();
  expect(shownAtHandOver).toEqual(['token of Jonas: form of Jonas', 'token of Oleg: form of Oleg']);
});

test('checks the session once when several requests get no answer', async () => {
  const cache = new QueryClient();
  const session = { user: CREW, csrfToken: '' };
  const check = vi.fn<SessionKeeper['check']>().mockResolvedValue(session);
  const ownKeeper = { ...keeper, check };
  await cache.prefetchQuery(sessionQuery(ownKeeper));
  let pausedUntil = Date.now() + 60_000;
  renderWithLayer(
    <QueryClientProvider client={cache}>
      <Reach keeper={ownKeeper} />
    </QueryClientProvider>,
    {},
    { getRateLimitUntil: () => pausedUntil },
  );
  const fail = () => window.dispatchEvent(new Event('nrv:no-answer'));
  const countAfterFailure = () => {
    fail();
    return check.mock.calls.length;
  };
  await expect.element(page.getByText('confirmed')).toBeVisible();
  fail();
  expect(check).toHaveBeenCalledTimes(1);

  pausedUntil = 0;
  let answer = (_: typeof session) => {};
  check.mockImplementation(() => new Promise((resolve) => (answer = resolve)));
  await expect.poll(countAfterFailure).toBe(2);
  for (let count = 0; count < 5; count += 1) fail();
  await expect.element(page.getByText('confirmed, silent')).toBeVisible();
  expect(check).toHaveBeenCalledTimes(2);
  // A late answer to any request shows that the server is reachable over a slow connection.
  window.dispatchEvent(new Event('nrv:late-answer'));
  await expect.element(page.getByText('confirmed, silent')).not.toBeInTheDocument();
  answer(session);

  check.mockRejectedValue(new ApiError(503, 'SERVER_ERROR'));
  await expect.poll(countAfterFailure, { timeout: 3_000 }).toBe(3);
  await expect.element(page.getByText('unreachable')).toBeVisible();
  expect(countAfterFailure()).toBe(3);
});

test('keeps the sign-in form if a sign-in gets no answer', async () => {
  const cache = new QueryClient();
  cache.setQueryData(queryKeys.session(), null);
  const check = vi.fn<SessionKeeper['check']>().mockRejectedValue(new ApiError(0, 'NETWORK_ERROR'));
  renderWithLayer(
    <QueryClientProvider client={cache}>
      <Reach keeper={{ ...keeper, check }} />
    </QueryClientProvider>,
  );
  await expect.element(page.getByText('confirmed')).toBeVisible();
  window.dispatchEvent(new Event('nrv:no-answer'));
  expect(check).not.toHaveBeenCalled();
});

function Reach({ keeper }: { readonly keeper: SessionKeeper }) {
  const { lastCheck, isServerSilent } = useSession(keeper);
  return <p>{[lastCheck, isServerSilent && 'silent'].filter(Boolean).join(', ')}</p>;
}

function FormOf({ keeper }: { readonly keeper: SessionKeeper }) {
  return <p>form of {useSession(keeper).user?.name}</p>;
}

function Page({ keeper }: { readonly keeper: SessionKeeper }) {
  useSession(keeper);
  return <DeviceRecord />;
}

function DeviceRecord() {
  const { data } = useQuery({
    queryKey: queryFamily('kvz'),
    queryFn: async () => 'from the device',
    networkMode: 'always',
  });
  return <p>{data}</p>;
}
