import { createContext, useContext } from 'react';
import { offlineLayer } from '../offlineLayer.ts';
import type { OfflineLayer } from '../offlineTypes.ts';

/** The window's own layer, unless another one is handed in around the elements. */
export const OfflineLayerContext = createContext<OfflineLayer>(offlineLayer);

export function useOfflineLayer(): OfflineLayer {
  return useContext(OfflineLayerContext);
}
