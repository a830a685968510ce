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
  /** Ends when it is known who is at work, or that it can't be found out. Never fails. */
  readonly firstCheck: Promise<void>;
}

/** Asks who is at work before anything is drawn: the server, or the device where there is no network. */
export function startSession(cache: QueryClient): StartedSession {
  const keeper = createSessionKeeper({ cache, server: serverClient, offlineLayer, workCache });
  const firstCheck = networkStatus.isOnline() ? cache.prefetchQuery(sessionQuery(keeper)) : openDevice();
  // Whoever asks later wants to know how things stand by then.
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
