import { createContext, useContext } from 'react';
import { offlineLayer } from '../offlineLayer.ts';
import type { OfflineLayer } from '../offlineTypes.ts';

/** The window's own layer by default; tests provide a fake one. */
export const OfflineLayerContext = createContext<OfflineLayer>(offlineLayer);

export function useOfflineLayer(): OfflineLayer {
  return useContext(OfflineLayerContext);
}
