import { hashKey, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { useLayerState } from '../../offline/hooks/useLayerState.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import { deliverLanguageMode } from './languagePreference.ts';

interface Options {
  /** The signed-in user while the server can be used. */
  readonly user: User | undefined;
  readonly onUser: (user: User) => void;
}

/** Sends a language that was picked without the server, as soon as it is back. */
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
        .catch(() => undefined); // The device's storage failed; the next check tries again.
    const session = hashKey(queryKeys.session());
    if (cache.isFetching({ queryKey: queryKeys.session() }) === 0) void deliver();
    // Each check of the session puts the server's language back, so it is looked after anew when one has ended. Heard
    // here and not as a state: the whole application would be drawn anew at the beginning and end of every check.
    return cache.getQueryCache().subscribe((event) => {
      if (event.type !== 'updated' || event.query.queryHash !== session) return;
      if (event.action.type === 'success' || event.action.type === 'error') void deliver();
    });
  }, [cache, vault, userId, vaultUserId, onUser]);
}
