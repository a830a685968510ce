import { onlineManager, QueryClient, QueryClientProvider, useQuery } from '@tanstack/react-query';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { ApiError } from '../../core/api/ApiError.ts';
import { queryFamily } from '../../core/api/queryKeys.ts';
import { CREW } from '../../offline/testing/createTestServer.ts';
import { showWithLayer } from '../../offline/testing/showWithLayer.tsx';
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

test('what is being read from the device arrives although the server is away', async () => {
  const cache = new QueryClient();
  await cache.prefetchQuery(sessionQuery(keeper));

  showWithLayer(
    <QueryClientProvider client={cache}>
      <Page keeper={keeper} />
    </QueryClientProvider>,
  );
  await expect.element(page.getByText('from the device')).toBeVisible();
});

test('a form of the former user can send nothing under the next one’s name', async () => {
  const cache = new QueryClient();
  const sessionOf = (name: string) => ({ user: { ...CREW, id: name, name }, csrfToken: `token of ${name}` });
  const shownAtHandOver: string[] = [];
  const handOver = (token: string) => shownAtHandOver.push(`${token}: ${document.body.textContent.trim()}`);
  const check = vi.fn().mockResolvedValueOnce(sessionOf('Jonas')).mockResolvedValue(sessionOf('Oleg'));
  const ownKeeper = { ...keeper, check, handOver };
  await cache.prefetchQuery(sessionQuery(ownKeeper));
  showWithLayer(
    <QueryClientProvider client={cache}>
      <FormOf keeper={ownKeeper} />
    </QueryClientProvider>,
  );
  await expect.element(page.getByText('form of Jonas')).toBeVisible();
  await cache.refetchQueries();
  await expect.element(page.getByText('form of Oleg')).toBeVisible();
  expect(shownAtHandOver).toEqual(['token of Jonas: form of Jonas', 'token of Oleg: form of Oleg']);
});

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
