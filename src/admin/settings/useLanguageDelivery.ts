import { hashKey, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { useLayerState } from '../../offline/hooks/useLayerState.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import { deliverLanguageMode } from './languagePreference.ts';

interface Options {
  /** The signed-in user; undefined while the server is unreachable. */
  readonly user: User | undefined;
  readonly onUser: (user: User) => void;
}

/** Sends a language that was chosen while the server was unreachable, as soon as it is reachable again. */
export function useLanguageDelivery({ user, onUser }: Options): void {
  const cache = useQueryClient();
  const vault = useOfflineLayer();
  const vaultUserId = useLayerState(({ getVaultUserId }) => getVaultUserId());
  const userId = user?.id;
  useEffect(() => {
    if (userId === undefined || userId !== vaultUserId) return;
    const deliver = () =>
      deliverLanguageMode(vault, userId)
        .then((saved) => saved && onUser(saved))
        .catch(() => undefined); // The device's storage failed. The next session check tries again.
    const session = hashKey(queryKeys.session());
    if (cache.isFetching({ queryKey: queryKeys.session() }) === 0) void deliver();
    // Each session check restores the language from the server, so the chosen one is applied again after each
    // check. Subscribes to the cache, since a hook would rerender the whole app at the start and end of every
    // check.
    return cache.getQueryCache().subscribe((event) => {
      if (event.type !== 'updated' || event.query.queryHash !== session) return;
      if (event.action.type === 'success' || event.action.type === 'error') void deliver();
    });
  }, [cache, vault, userId, vaultUserId, onUser]);
}
