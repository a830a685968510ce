import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { MemoryRouter } from 'react-router';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { OfflineLayerContext } from '../hooks/useOfflineLayer.ts';
import type {
  OfflineLayer,
  QueuedOperation,
  StoredPackage,
  SyncState,
  VaultKind,
  VaultValues,
} from '../offlineTypes.ts';
import { USER_ID } from './workFixtures.ts';

/** State of the fake layer. Tests may change it, and announce the change with `raise`. */
export interface FakeDevice {
  vaultUserId: string;
  packages: readonly StoredPackage[];
  operations: readonly QueuedOperation[];
  /** Single records, such as the state of the last sync run and of the last preparation. */
  records: Partial<VaultValues>;
  syncState: SyncState;
}

/** Test helper: renders elements with a fake layer that contains only what the test specifies. */
export function renderWithLayer(
  element: ReactNode,
  startsWith: Partial<FakeDevice> = {},
  operations: Partial<OfflineLayer> = {},
  address = '/',
) {
  const events = new EventTarget();
  const device: FakeDevice = {
    vaultUserId: USER_ID,
    packages: [],
    operations: [],
    records: {},
    syncState: { server: true, syncing: false, error: null, lastSyncedCount: 0, retryAfterAt: 0 },
    ...startsWith,
  };
  const layer = createFakeLayer({
    events,
    getVaultUserId: () => device.vaultUserId,
    getSyncState: () => device.syncState,
    listOperations: async () => device.operations,
    readVaultRecord: async (kind) => device.records[kind],
    readVaultRecords: async (kind) => {
      const lists: RecordLists = { package: device.packages, operation: device.operations };
      return lists[kind] ?? [];
    },
    ...operations,
  });

  const queryClient = new QueryClient();
  const surround = (shown: ReactNode) => (
    <QueryClientProvider client={queryClient}>
      <OfflineLayerContext value={layer}>
        <MemoryRouter initialEntries={[address]}>{shown}</MemoryRouter>
      </OfflineLayerContext>
    </QueryClientProvider>
  );
  const showNext = renderForTest(surround(element));
  return {
    device,
    show: (next: ReactNode) => showNext(surround(next)),
    raise: (type = 'nrv:offline-change') => events.dispatchEvent(new Event(type)),
  };
}

type RecordLists = { readonly [Kind in VaultKind]?: readonly VaultValues[Kind][] };

/** Throws an error that names the missing function if a component uses one that the test hasn't provided. */
function createFakeLayer(operations: Partial<OfflineLayer>): OfflineLayer {
  return new Proxy(operations, {
    get(given, name) {
      if (name in given) return Reflect.get(given, name);
      throw new Error(`This test's layer has no "${String(name)}"`);
    },
  }) as OfflineLayer;
}
