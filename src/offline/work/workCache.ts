import { offlineLayer } from '../offlineLayer.ts';
import { createWorkCache } from './createWorkCache.ts';

/** The window's one session work cache. */
export const { clearWorkCache, setWorkCacheUser, readWorkCache, writeWorkCache, forgetWork } =
  createWorkCache({
    layer: offlineLayer,
    getTabStorage: () => sessionStorage,
  });
