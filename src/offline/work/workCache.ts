import { offlineLayer } from '../offlineLayer.ts';
import { createWorkCache } from './createWorkCache.ts';

/** The only work cache of this window. */
export const { clearWorkCache, setWorkCacheUser, readWorkCache, writeWorkCache, forgetWork } =
  createWorkCache({
    layer: offlineLayer,
    getTabStorage: () => sessionStorage,
  });
