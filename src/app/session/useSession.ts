import { onlineManager, type Query, useQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback, useEffect, useLayoutEffect } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { isTransientError } from '../../core/api/isTransientError.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { AuthSession, User } from '../../core/contracts/accounts.ts';
import { listenTo } from '../../core/platform/listenTo.ts';
import { networkStatus } from '../../core/platform/networkStatus.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { isClockWrong } from '../../offline/accounts/identityLease.ts';
import { useLayerState } from '../../offline/hooks/useLayerState.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import { isUnreachable, type SessionCheck } from '../chooseScreen.ts';
import type { SessionKeeper } from './createSessionKeeper.ts';
import { isRateLimit, sessionQuery } from './sessionQuery.ts';
import { useServerSilence } from './useServerSilence.ts';

const rateLimitWaitMs = 15_000;

/** The signed-in user as the server last told it, kept current, and the steps that change it. */
export function useSession(keeper: SessionKeeper) {
  const cache = useQueryClient();
  const offlineLayer = useOfflineLayer();
  const isOnline = useIsOnline();
  const query = useQuery({ ...sessionQuery(keeper), enabled: isOnline });
  const { data: session, error, refetch } = query;
  const checkNow = useCallback(() => void refetch({ cancelRefetch: false }), [refetch]);

  // Before anybody can touch the screens that have just been drawn, and not before they are.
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

  // A delivery that was turned away has closed the vault: whoever is at work shouldn't wait a minute to learn why.
  const isTurnedAway = useLayerState((layer) => layer.getSyncState().error === 'UNAUTHORIZED');
  useEffect(() => {
    if (isTurnedAway) checkNow();
  }, [isTurnedAway, checkNow]);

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
    // Whoever asked the queue to wait means every question.
    if (offlineLayer.getRateLimitUntil() > 0) return true;
    return (await refetch({ cancelRefetch: false })).isSuccess;
  }, [refetch, offlineLayer]);
  const isServerSilent = useServerSilence(isOnline && lastCheck === 'confirmed', checkForSilence);

  const isAway = isUnreachable({ isOnline, lastCheck });
  useEffect(() => {
    onlineManager.setOnline(!isAway);
    // Questions to a server that fell silent can hang for minutes. They are asked anew when it is back.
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
      // Where the same user is back, nothing else says that his vault has been closed meanwhile.
      offlineLayer.deviceBootstrap.retry();
    });
  }, [keeper, offlineLayer, mayAsk]);

  const replaceUser = useCallback(
    (user: User) =>
      cache.setQueryData<AuthSession | null>(queryKeys.session(), (current) =>
        // A late answer to somebody who has signed out since says nothing about the next one.
        current?.user.id === user.id ? { ...current, user } : current,
      ),
    [cache],
  );

  return {
    begin: keeper.begin,
    /** Of the device's user, who may be another one than the server's. */
    signOut: () => keeper.signOut(offlineLayer.getVaultUserId() || session?.user.id),
    /** Asked for by a person; the server's own wait still holds. */
    checkAgain: () => {
      if (isOnline && !isRateLimit(error)) checkNow();
    },
    replaceUser,
    isOnline,
    user: session?.user,
    lastCheck,
    isServerSilent,
    /** Without the server the device would take its user's time for over, or not yet begun. */
    isClockWrong:
      session !== null && lastCheck === 'confirmed' && isClockWrong(session.user, query.dataUpdatedAt),
  } as const;
}

export type Session = ReturnType<typeof useSession>;

/** The session's own check has its own patience, and what is read from the device is needed now. */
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
