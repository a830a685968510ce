import type { Page } from '@playwright/test';
import { type Crew, cabinet } from './createCrew.ts';

/** Queues a photo of noise, which can't be compressed. */
export async function photographNoise(crew: Crew, tab: Page): Promise<void> {
  const queued = await tab.evaluate(async (objectId) => {
    const surface = new OffscreenCanvas(1600, 1200);
    const image = new ImageData(1600, 1200);
    for (let start = 0; start < image.data.length; start += 65_536) {
      crypto.getRandomValues(image.data.subarray(start, start + 65_536));
    }
    surface.getContext('2d')?.putImageData(image, 0, 0);
    return await window.device.photograph(objectId, await surface.convertToBlob({ type: 'image/jpeg' }));
  }, cabinet(crew.project));
  crew.entered.set(queued.wire.operationId, queued);
}
