import type { QueryClient } from '@tanstack/react-query';
import { forgetAskedAhead } from '../../core/api/askedAhead.ts';
import { serverClient } from '../../core/api/serverClient.ts';
import { networkNotice } from '../../core/platform/networkNotice.ts';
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
  const firstCheck = networkNotice.isOnline() ? cache.prefetchQuery(sessionQuery(keeper)) : openDevice();
  // Whoever asks later wants to know how things stand by then.
  forgetAskedAhead();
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
