import { useCallback, useSyncExternalStore } from 'react';
import { listenTo } from '../../core/platform/listenTo.ts';
import type { OfflineLayer } from '../offlineTypes.ts';
import { useOfflineLayer } from './useOfflineLayer.ts';

/** Subscribes to a value that the layer holds in memory: useLayerState((layer) => layer.getSyncState()). */
export function useLayerState<State>(read: (layer: OfflineLayer) => State): State {
  const layer = useOfflineLayer();
  const subscribe = useCallback(
    (listener: () => void) => listenTo(layer.events, ['nrv:offline-change', 'nrv:offline-lock'], listener),
    [layer],
  );
  return useSyncExternalStore(subscribe, () => read(layer));
}
