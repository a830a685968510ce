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

/** Which of the server's photos show: a page, and a scope as canonical JSON or "" for all. */
export interface PhotoPlace {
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

/** All that server and device know of an object's photos. */
export function useObjectPhotos(target: PhotoTarget, options: Options) {
  const { userId, isExpanded, offlineContext, initialScope } = options;
  const [place, setPlace] = useState<PhotoPlace>({ page: 1, filter: '' });
  const queue = usePhotoQueue(target.projectId, target.objectId, userId);
  const canAskServer = useServerReach();
  const isAsking = canAskServer && isExpanded;
  const list = useServerPhotos(target, place, isAsking);
  const asked = usePhotoContext(target, initialScope, isAsking && !offlineContext);
  const contextError = useLastError(queryKeys.photoContext(target, initialScope), asked);
  const stored = useStoredContext(target);

  const isRefused = canAskServer && (isAccessDenied(list.error) || isAccessDenied(contextError));
  // What the device remembers counts only until the server answers again.
  const isRevoked = queue.isAccessRevoked && !list.isSuccess && !asked.isSuccess;
  const isAnswerMissing = !canAskServer || contextError !== null;
  const answered = asked.data && nameCables(asked.data, stored);
  const context: OfflinePhotoContext | undefined =
    offlineContext ?? answered ?? (isAnswerMissing ? stored : undefined);
  const failed = canAskServer ? [list, asked].filter(({ isError }) => isError) : [];
  return {
    place,
    setPlace,
    queue,
    context,
    canAskServer,
    isDenied: isRefused || isRevoked,
    isLoading: list.isLoading,
    /** Why something that only the server knows is missing. */
    serverError: failed[0]?.error,
    askAgain: () => failed.forEach(({ refetch }) => void refetch()),
    serverPage: canAskServer ? list.data : undefined,
    /** It stands until the next one is there. */
    isFormerPage: list.isPlaceholderData,
    /** Nothing is known of the object, and nothing is on its way. */
    lacksContext: !context && isAnswerMissing,
  };
}

/** The server's captions tell no ids of cables; those of the device say by which marks the cables go. */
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

/** The device's own knowledge, so that a photo begun on a weak line can still be saved. */
function useStoredContext({ projectId, objectId }: PhotoTarget): OfflinePhotoContext | undefined {
  const { packages } = useOfflineData();
  const stored = packages.find(({ project }) => project.id === projectId);
  // Reading a large closure takes long, and every recorded splice draws this anew.
  return useMemo(() => stored && packagePhotoContext(stored, objectId), [stored, objectId]);
}
