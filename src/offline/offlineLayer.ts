import { browserWindow } from './browserWindow.ts';
import { createOfflineLayer } from './createOfflineLayer.ts';

/** Field work of this window of the application. */
export const offlineLayer = createOfflineLayer(browserWindow);
