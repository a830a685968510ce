/*
 * Gives a bench page a function that fills the device's offline queue for one stored project, so
 * that a measurement can start with a long queue.
 */
import { offlineLayer } from '../../src/offline/offlineLayer.ts';
import { listTicks } from '../listTicks.ts';

declare global {
  interface Window {
    /**
     * Queues operations in a project on the device. Returns the project's id and how many objects and operations
     * there are.
     */
    fillQueue: (
      projectName: string,
      operations: number,
    ) => Promise<{ projectId: string; objects: number; queued: number }>;
  }
}

window.fillQueue = async (projectName, operations) => {
  await offlineLayer.openDeviceVault();
  const packages = await offlineLayer.readVaultRecords('package');
  const stored = packages.find(({ project }) => project.name === projectName);
  if (!stored) throw new Error(`${projectName} is not on the device`);
  const ticks = listTicks(stored);
  for (let number = 0; number < operations; number += 1) {
    const tick = ticks[number % ticks.length];
    // Each full round through the ticks flips the value: with 10 ticks, numbers 0 to 9 queue true
    // and 10 to 19 false.
    const isDone = Math.floor(number / ticks.length) % 2 === 0;
    // Without ticks the index is NaN, so nothing is queued.
    if (tick) await offlineLayer.queueFieldOperation(tick(isDone));
  }
  const queued = (await offlineLayer.listOperations()).length;
  return { projectId: stored.project.id, objects: stored.objectCount, queued };
};
