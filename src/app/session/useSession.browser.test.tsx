import { onlineManager, QueryClient, QueryClientProvider, useQuery } from '@tanstack/react-query';
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { ApiError } from '../../core/api/ApiError.ts';
import { queryFamily } from '../../core/api/queryKeys.ts';
import { showWithLayer } from '../../offline/testing/showWithLayer.tsx';
import type { SessionKeeper } from './createSessionKeeper.ts';
import { sessionQuery } from './sessionQuery.ts';
import { useSession } from './useSession.ts';

afterEach(() => onlineManager.setOnline(true));

test('what is being read from the device arrives although the server is away', async () => {
  const keeper: SessionKeeper = {
    check: () => Promise.reject(new ApiError(0, 'NETWORK_ERROR')),
    begin: async () => {},
    end: () => {},
    signOut: async () => true,
  };
  const cache = new QueryClient();
  await cache.prefetchQuery(sessionQuery(keeper));

  showWithLayer(
    <QueryClientProvider client={cache}>
      <Page keeper={keeper} />
    </QueryClientProvider>,
  );
  await expect.element(page.getByText('from the device')).toBeVisible();
});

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
