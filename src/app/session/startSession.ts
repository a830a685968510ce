import type { QueryClient } from '@tanstack/react-query';
import { serverClient } from '../../core/api/serverClient.ts';
import { networkNotice } from '../../core/platform/networkNotice.ts';
import { offlineLayer } from '../../offline/offlineLayer.ts';
import * as workCache from '../../offline/workCache.ts';
import { createSessionKeeper, type SessionKeeper } from './createSessionKeeper.ts';
import { sessionQuery } from './sessionQuery.ts';

interface StartedSession {
  readonly keeper: SessionKeeper;
  /** Ends when the server or the device has told who is at work, whoever that is. */
  readonly firstAnswer: Promise<unknown>;
}

/** Asks who is at work before anything is drawn: the server, or the device where there is no network. */
export function startSession(cache: QueryClient): StartedSession {
  const keeper = createSessionKeeper({ cache, server: serverClient, offlineLayer, workCache });
  if (!networkNotice.isOnline()) return { keeper, firstAnswer: openDevice() };
  // The answer is compared with what the device knows: its database opens meanwhile.
  offlineLayer.readDeviceSession().catch(() => undefined);
  return { keeper, firstAnswer: cache.prefetchQuery(sessionQuery(keeper)) };
}

function openDevice(): Promise<void> {
  const { deviceBootstrap } = offlineLayer;
  return new Promise((resolve) => {
    const stopListening = deviceBootstrap.subscribe(() => {
      if (deviceBootstrap.getState().booting) return;
      stopListening();
      resolve();
    });
    deviceBootstrap.follow({ verified: false, unreachable: true, unauthorized: false });
  });
}
