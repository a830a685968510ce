import { browserWindow } from './browserWindow.ts';
import { createOfflineLayer } from './createOfflineLayer.ts';

export const offlineLayer = createOfflineLayer(browserWindow);

// Opens the database early, while the page still loads: nothing is rendered before the device session is known.
offlineLayer.readDeviceSession().catch(() => undefined);
