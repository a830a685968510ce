import { onlineManager, type Query, useQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback, useEffect, useLayoutEffect, useState } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { isTransientError } from '../../core/api/isTransientError.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { AuthSession, User } from '../../core/contracts/accounts.ts';
import { listenTo } from '../../core/platform/listenTo.ts';
import { networkStatus } from '../../core/platform/networkStatus.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { isClockWrong } from '../../offline/accounts/identityLease.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import { isUnreachable, type SessionCheck } from '../chooseScreen.ts';
import type { SessionKeeper } from './createSessionKeeper.ts';
import { isRateLimit, sessionQuery } from './sessionQuery.ts';
import { useServerSilence } from './useServerSilence.ts';

const rateLimitWaitMs = 15_000;

/** Returns the signed-in user as last confirmed by the server, and the functions that change the session. */
export function useSession(keeper: SessionKeeper) {
  const cache = useQueryClient();
  const offlineLayer = useOfflineLayer();
  const isOnline = useIsOnline();
  const query = useQuery({ ...sessionQuery(keeper), enabled: isOnline });
  const { data: session, error, refetch } = query;
  const checkNow = useCallback(() => void refetch({ cancelRefetch: false }), [refetch]);

  // A layout effect runs when the user's screens have replaced the previous ones, but before they can be used.
  const csrfToken = session?.csrfToken;
  useLayoutEffect(() => {
    if (csrfToken !== undefined) keeper.handOver(csrfToken);
  }, [keeper, csrfToken]);

  useEffect(
    () =>
      networkStatus.subscribe(() => {
        if (networkStatus.isOnline()) checkNow();
      }),
    [checkNow],
  );

  useEffect(() => {
    if (!isRateLimit(error)) return;
    const wait = error.retryAfterMs ?? rateLimitWaitMs;
    offlineLayer.applyRateLimit(wait);
    if (!isOnline) return;
    const timer = setTimeout(checkNow, wait);
    return () => clearTimeout(timer);
  }, [error, isOnline, offlineLayer, checkNow]);

  const lastCheck = query.isFetched ? readCheck(error) : 'none yet';
  const checkForSilence = useCallback(async () => {
    // A rate limit for the sync applies to all requests. Until the limit has ended, the server counts as reachable.
    if (offlineLayer.getRateLimitUntil() > 0) return true;
    return (await refetch({ cancelRefetch: false })).isSuccess;
  }, [refetch, offlineLayer]);
  // Without a user, only a sign-in can stay unanswered. Its form shows that, and must not be replaced.
  const isAtHand = isOnline && lastCheck === 'confirmed' && session !== null;
  const isServerSilent = useServerSilence(isAtHand, checkForSilence);

  // Without a network, nobody can sign in again. As after a restart, the device decides who may work until the
  // server refuses the session again.
  const isRefusalOutdated = !isOnline && lastCheck === 'unauthorized';
  useLayoutEffect(() => {
    if (isRefusalOutdated) cache.setQueryData(queryKeys.session(), null);
  }, [cache, isRefusalOutdated]);

  const isAway = isUnreachable({ isOnline, lastCheck });
  useEffect(() => {
    onlineManager.setOnline(!isAway);
    // Requests to an unreachable server can hang for minutes. The queries are refetched when it is reachable again.
    if (isAway) void cache.cancelQueries({ predicate: isForServer });
  }, [isAway, cache]);

  useEffect(() => {
    window.addEventListener('nrv:unauthorized', keeper.end);
    return () => window.removeEventListener('nrv:unauthorized', keeper.end);
  }, [keeper]);

  const mayAsk = !isRateLimit(error);
  useEffect(() => {
    if (!mayAsk) return;
    return listenTo(offlineLayer.events, ['nrv:session-change'], async () => {
      await keeper.checkAnew();
      // If the session goes on, or the same user has signed in again, no other event tells that the vault was locked.
      offlineLayer.deviceBootstrap.retry();
    });
  }, [keeper, offlineLayer, mayAsk]);

  const replaceUser = useCallback(
    (user: User) =>
      cache.setQueryData<AuthSession | null>(queryKeys.session(), (current) =>
        // Ignores a late answer for a user who has signed out since.
        current?.user.id === user.id ? { ...current, user } : current,
      ),
    [cache],
  );

  const [signOuts, setSignOuts] = useState(0);

  return {
    begin: keeper.begin,
    /** Signs out the user of the open vault, who may differ from the server's user. */
    signOut: async () => {
      const hasEnded = await keeper.signOut(offlineLayer.getVaultUserId() || session?.user.id);
      if (hasEnded) setSignOuts((count) => count + 1);
      return hasEnded;
    },
    /** The number of sign-outs in this window. */
    signOuts,
    /** Checks the session at the user's request, except during a rate limit. */
    checkAgain: () => {
      if (isOnline && !isRateLimit(error)) checkNow();
    },
    replaceUser,
    isOnline,
    user: session?.user,
    lastCheck,
    isServerSilent,
    /** Whether the device's clock is so wrong that the user may be unable to open offline data. */
    isClockWrong:
      session !== null && lastCheck === 'confirmed' && isClockWrong(session.user, query.dataUpdatedAt),
  } as const;
}

export type Session = ReturnType<typeof useSession>;

/**
 * Excludes the session check, which has a separate timeout, and queries for data on the device, which need no
 * server.
 */
function isForServer({ options }: Query): boolean {
  return options.networkMode !== 'always';
}

function readCheck(error: Error | null): SessionCheck {
  if (error === null) return 'confirmed';
  if (!(error instanceof ApiError)) return 'failed';
  if (error.status === 401) return 'unauthorized';
  if (error.status === 429) return 'rate limited';
  return isTransientError(error) ? 'unreachable' : 'failed';
}
