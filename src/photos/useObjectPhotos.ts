import { useMemo, useState } from 'react';
import { queryKeys } from '../core/api/queryKeys.ts';
import { canonicalJson } from '../core/contracts/canonicalJson.ts';
import type { PhotoScope } from '../core/contracts/photos.ts';
import type { PhotoContext } from '../core/contracts/workPhotos.ts';
import { useLastError } from '../offline/hooks/useLastError.ts';
import { useOfflineData } from '../offline/hooks/useOfflineData.ts';
import { type OfflinePhotoContext, packagePhotoContext } from './packagePhotoContext.ts';
import { isAccessDenied, usePhotoContext, useServerPhotos } from './photoQueries.ts';
import type { PhotoTarget } from './photoRequest.ts';
import { usePhotoQueue } from './usePhotoQueue.ts';
import { useServerReach } from './useServerReach.ts';

/** Selects the photos to show: a page of the server's list, and a scope as canonical JSON, or "" for all. */
export interface PhotoPlace {
  readonly objectId: string;
  readonly page: number;
  readonly filter: string;
}

interface Options {
  readonly userId: string;
  readonly isExpanded: boolean;
  readonly offlineContext?: OfflinePhotoContext;
  readonly initialScope?: PhotoScope;
}

export type ObjectPhotos = ReturnType<typeof useObjectPhotos>;

/** Combines everything that the server and the device know about an object's photos. */
export function useObjectPhotos(target: PhotoTarget, options: Options) {
  const { userId, isExpanded, offlineContext, initialScope } = options;
  const first: PhotoPlace = { objectId: target.objectId, page: 1, filter: '' };
  const [lastPlace, setPlace] = useState(first);
  const queue = usePhotoQueue(target.projectId, target.objectId, userId);
  const canAskServer = useServerReach();
  const isAsking = canAskServer && isExpanded;
  const asked = usePhotoContext(target, initialScope, isAsking && !offlineContext);
  const contextError = useLastError(queryKeys.photoContext(target, initialScope), asked);
  const stored = useStoredContext(target);
  const answered = useMemo(() => asked.data && nameCables(asked.data, stored), [asked.data, stored]);
  const isAnswerMissing = !canAskServer || contextError !== null;
  const context: OfflinePhotoContext | undefined =
    offlineContext ?? answered ?? (isAnswerMissing ? stored : undefined);

  // On a cable's page, the user may switch to the object at its other end, which has other photos. The work that the
  // photos are filtered by may disappear, for example because the office replaces the splice plan.
  const isOffered =
    lastPlace.filter === '' || context?.scopes.some(({ scope }) => canonicalJson(scope) === lastPlace.filter);
  const place = lastPlace.objectId === target.objectId && isOffered ? lastPlace : first;
  const list = useServerPhotos(target, place, isAsking);
  const isRefused = canAskServer && (isAccessDenied(list.error) || isAccessDenied(contextError));
  // A refusal stored on the device only counts until the server answers again.
  const isRevoked = queue.isAccessRevoked && !list.isSuccess && !asked.isSuccess;
  const failed = canAskServer ? [list, asked].filter(({ isError }) => isError) : [];
  return {
    place,
    setPlace,
    queue,
    context,
    canAskServer,
    isDenied: isRefused || isRevoked,
    isLoading: list.isLoading,
    /** Why the photos or the object's data couldn't be fetched. */
    serverError: failed[0]?.error,
    askAgain: () => failed.forEach(({ refetch }) => void refetch()),
    serverPage: canAskServer ? list.data : undefined,
    /** Whether `serverPage` is still the previous page, shown until the next one has loaded. */
    isFormerPage: list.isPlaceholderData,
    /**
     * Whether nothing is known about the object: the device has no copy, and the server can't be reached or failed.
     */
    lacksContext: !context && isAnswerMissing,
  };
}

/** Prefers the device's captions: the server's lack the ids from which the marks of cables are derived. */
function nameCables(context: PhotoContext, stored: PhotoContext | undefined): PhotoContext {
  const captions = new Map(stored?.scopes.map(({ scope, caption }) => [canonicalJson(scope), caption]));
  return {
    ...context,
    scopes: context.scopes.map((choice) => ({
      ...choice,
      caption: captions.get(canonicalJson(choice.scope)) ?? choice.caption,
    })),
  };
}

/** Returns the data on the device, so that a photo can be saved even if the connection fails after it was begun. */
function useStoredContext({ projectId, objectId }: PhotoTarget): OfflinePhotoContext | undefined {
  const { packages } = useOfflineData();
  const stored = packages.find(({ project }) => project.id === projectId);
  // Memoized, since reading a large closure takes long and each recorded splice renders this again.
  return useMemo(() => stored && packagePhotoContext(stored, objectId), [stored, objectId]);
}
