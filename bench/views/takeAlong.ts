import { offlineLayer } from '../../src/offline/offlineLayer.ts';

declare global {
  interface Window {
    /** Downloads a project whole, however large it is. */
    takeAlong: (projectId: string) => Promise<void>;
  }
}

window.takeAlong = async (projectId) => {
  await offlineLayer.openDeviceVault();
  await offlineLayer.refreshPackage(projectId);
};
