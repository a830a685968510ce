import { offlineLayer } from '../../src/offline/offlineLayer.ts';

declare global {
  interface Window {
    /** Downloads a project with all its objects, however many there are. */
    takeAlong: (projectId: string) => Promise<void>;
  }
}

window.takeAlong = async (projectId) => {
  await offlineLayer.openDeviceVault();
  await offlineLayer.refreshPackage(projectId);
};
