import { useQuery } from '@tanstack/react-query';
import { queryKeys } from '../core/api/queryKeys.ts';
import type { PhotoCaption, PhotoPolicy } from '../core/contracts/photos.ts';
import { useOfflineLayer } from '../offline/hooks/useOfflineLayer.ts';
import { chooseCaption, choosePhotoPolicy, type PackagePhotoPolicy } from './photoSettings.ts';
import { useServerReach } from './useServerReach.ts';

interface PhotoSettings {
  readonly policy: PhotoPolicy;
  readonly caption: PhotoCaption;
  /** Whether a newer caption may still arrive. */
  readonly isLoading: boolean;
}

/** Returns the company's limits and caption for new photos. The user's vault must be open. */
export function usePhotoSettings(userId: string, packagePolicy: PackagePhotoPolicy): PhotoSettings {
  const layer = useOfflineLayer();
  const canAskServer = useServerReach();
  const settings = useQuery({
    queryKey: queryKeys.photoPolicy(userId),
    queryFn: () => layer.fetchPhotoSettings(userId),
    enabled: canAskServer,
    retry: false,
  });
  const stored = useQuery({
    queryKey: queryKeys.storedCaption(userId),
    queryFn: async () => (await layer.readVaultRecord('settings', 'photo-caption')) ?? null,
    networkMode: 'always',
  });
  return {
    policy: choosePhotoPolicy(packagePolicy, settings.data),
    caption: chooseCaption([settings.data?.caption, stored.data, packagePolicy?.caption]),
    isLoading: stored.isLoading || (canAskServer && settings.isFetching),
  };
}
