import { browserWindow } from './browserWindow.ts';
import { createOfflineLayer } from './createOfflineLayer.ts';

export const offlineLayer = createOfflineLayer(browserWindow);

// Prepares the database connection while the page still loads: nothing is rendered before the session is known.
offlineLayer.readDeviceSession().catch(() => undefined);
