import type { Page } from '@playwright/test';
import type { QueuedOperation } from '../../src/offline/offlineTypes.ts';

// Steps in a single tab, taken by its user or by the tab itself.

export function listQueue(tab: Page): Promise<QueuedOperation[]> {
  return tab.evaluate(async () => [...(await window.device.layer.listOperations())]);
}

export async function listStates(tab: Page): Promise<string[]> {
  return (await listQueue(tab)).map(({ syncStatus }) => syncStatus);
}

export function runSync(tab: Page, force = false): Promise<void> {
  return tab.evaluate((isForced) => window.device.layer.runSync(isForced), force);
}

/** Starts a sync run without waiting for its end, which a tab that gets closed never reaches. */
export function beginSync(tab: Page, force = false): void {
  runSync(tab, force).catch(() => {});
}

/** From now on, the tab syncs by itself. */
export async function startScheduler(tab: Page): Promise<void> {
  await tab.evaluate(() => {
    window.device.layer.startSyncScheduler();
  });
}

export function prepare(tab: Page): Promise<void> {
  return tab.evaluate(() => window.device.layer.prepareOfflinePackages(true));
}

export async function refreshPackage(tab: Page, projectId: string): Promise<void> {
  await tab.evaluate(async (id) => {
    await window.device.layer.refreshPackage(id);
  }, projectId);
}

export async function discard(tab: Page, operation: QueuedOperation | undefined): Promise<void> {
  await tab.evaluate((id) => window.device.layer.cancelOperation(id), operation?.wire.operationId ?? '');
}

/** Lets the tab keep the sync lease for as long as it exists, so that no other tab can sync. */
export async function holdLease(tab: Page): Promise<void> {
  await tab.evaluate(
    () =>
      new Promise<void>((resolve, reject) => {
        const task = () => {
          resolve();
          return new Promise(() => {});
        };
        window.device.layer.withSyncLease(task).catch(reject);
      }),
  );
}
