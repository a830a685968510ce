import { useIsFetching } from '@tanstack/react-query';
import { useEffect } from 'react';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { useLayerState } from '../../offline/hooks/useLayerState.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import { deliverLanguageMode } from './languagePreference.ts';

interface Surroundings {
  /** The signed-in user while the server can be used. */
  readonly user: User | undefined;
  readonly onUser: (user: User) => void;
}

/** Sends a language that was picked without the server, as soon as it is back. */
export function useLanguageDelivery({ user, onUser }: Surroundings): void {
  const vault = useOfflineLayer();
  const vaultUserId = useLayerState(({ getVaultUserId }) => getVaultUserId());
  // Each check of the session puts the server's language back, so it is looked after anew when one has ended.
  const isAskingServer = useIsFetching({ queryKey: queryKeys.session() }) > 0;
  const userId = user?.id;
  useEffect(() => {
    if (isAskingServer || userId === undefined || userId !== vaultUserId) return;
    deliverLanguageMode(vault, userId)
      .then((saved) => saved && onUser(saved))
      .catch(() => undefined); // The device's storage failed; the next check tries again.
  }, [vault, userId, vaultUserId, isAskingServer, onUser]);
}
