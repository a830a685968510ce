import type { QueryClient } from '@tanstack/react-query';
import { serverClient } from '../../core/api/serverClient.ts';
import { networkNotice } from '../../core/platform/networkNotice.ts';
import { offlineLayer } from '../../offline/offlineLayer.ts';
import * as workCache from '../../offline/workCache.ts';
import { createSessionKeeper, type SessionKeeper } from './createSessionKeeper.ts';
import { sessionQuery } from './sessionQuery.ts';

/** Asks who is at work before anything is drawn: the server, or the device where there is no network. */
export function startSession(cache: QueryClient): SessionKeeper {
  const keeper = createSessionKeeper({ cache, server: serverClient, offlineLayer, workCache });
  if (networkNotice.isOnline()) {
    void cache.prefetchQuery(sessionQuery(keeper));
    // The answer is compared with what the device knows: its database opens meanwhile.
    offlineLayer.readDeviceSession().catch(() => undefined);
  } else {
    offlineLayer.deviceBootstrap.follow({ verified: false, unreachable: true, unauthorized: false });
  }
  return keeper;
}
