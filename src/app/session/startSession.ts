import type { QueryClient } from '@tanstack/react-query';
import { discardPrefetched } from '../../core/api/prefetch.ts';
import { serverClient } from '../../core/api/serverClient.ts';
import { networkStatus } from '../../core/platform/networkStatus.ts';
import { offlineLayer } from '../../offline/offlineLayer.ts';
import * as workCache from '../../offline/work/workCache.ts';
import { createSessionKeeper, type SessionKeeper } from './createSessionKeeper.ts';
import { sessionQuery } from './sessionQuery.ts';

export interface StartedSession {
  readonly keeper: SessionKeeper;
  /** Resolves when the user is known or can't be determined. Never rejects. */
  readonly firstCheck: Promise<void>;
}

/**
 * Starts to determine the user before anything is rendered: from the server, or from the device if there is no
 * network.
 */
export function startSession(cache: QueryClient): StartedSession {
  const keeper = createSessionKeeper({ cache, server: serverClient, offlineLayer, workCache });
  const firstCheck = networkStatus.isOnline() ? cache.prefetchQuery(sessionQuery(keeper)) : openDevice();
  // The first check has taken the prefetched answer. For later checks it would be stale.
  discardPrefetched();
  return { keeper, firstCheck };
}

function openDevice(): Promise<void> {
  const { subscribe, getState, follow } = offlineLayer.deviceBootstrap;
  return new Promise((resolve) => {
    const stop = subscribe(() => {
      if (getState().booting) return;
      stop();
      resolve();
    });
    follow({ verified: false, unreachable: true, unauthorized: false });
  });
}
