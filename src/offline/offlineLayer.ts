import { browserWindow } from './browserWindow.ts';
import { createOfflineLayer } from './createOfflineLayer.ts';

/** Field work of this window of the application. */
export const offlineLayer = createOfflineLayer(browserWindow);

// Nobody is shown anything before the device has been asked: its database opens while the page is still being made.
offlineLayer.readDeviceSession().catch(() => undefined);
