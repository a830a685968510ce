import type { Page } from 'playwright';

interface PhotoMeasures {
  /** Enlarges a small picture to the size of a camera's photo, for use in the other functions. */
  readonly takePicture: (smallPicture: string) => Promise<void>;
  /** Passes the picture to the page as the camera does. */
  readonly handOver: (input: HTMLInputElement) => void;
  /**
   * Returns the time from the last submit until the photo was queued, and the number of long tasks during that
   * time.
   */
  readonly takeSaving: () => Promise<{ readonly time: number; readonly longTasks: number }>;
  /** Decodes the picture and encodes it once. */
  readonly timeBarePlatform: (width: number, height: number, quality: number) => Promise<number>;
}

declare global {
  interface Window {
    photoMeasures: PhotoMeasures;
  }
}

/** Adds `window.photoMeasures` to a page of the application, which takes the times within the page. */
export async function prepareMeasures(page: Page): Promise<void> {
  // The TypeScript loader wraps named functions in `__name`, which doesn't exist in the page.
  await page.evaluate('globalThis.__name = (named) => named');
  await page.evaluate(() => {
    let picture = new Blob();
    let saving = new Promise<[start: number, end: number]>(() => {});
    const tasks: PerformanceEntry[] = [];
    new PerformanceObserver((list) => tasks.push(...list.getEntries())).observe({ type: 'longtask' });
    document.addEventListener('submit', ({ timeStamp }) => {
      saving = new Promise((resolve) => {
        const end = () => resolve([timeStamp, performance.now()]);
        window.addEventListener('nrv:offline-queue-updated', end, { once: true });
      });
    });

    async function draw(source: Blob, width: number, height: number) {
      const image = await createImageBitmap(source);
      const surface = new OffscreenCanvas(width, height);
      const pen = surface.getContext('2d');
      if (!pen) throw new Error('No drawing surface');
      pen.drawImage(image, 0, 0, width, height);
      image.close();
      return { surface, pen };
    }

    /** Adds noise, without which the enlarged picture would be easier to decode than a real photo. */
    function addGrain(pen: OffscreenCanvasRenderingContext2D) {
      const tile = new OffscreenCanvas(500, 500);
      const grain = new ImageData(500, 500);
      for (let at = 0; at < grain.data.length; at += 4) {
        grain.data.fill(Math.random() * 255, at, at + 3);
        grain.data[at + 3] = 26;
      }
      tile.getContext('2d')?.putImageData(grain, 0, 0);
      pen.fillStyle = pen.createPattern(tile, 'repeat') ?? '';
      pen.fillRect(0, 0, pen.canvas.width, pen.canvas.height);
    }

    window.photoMeasures = {
      takePicture: async (smallPicture) => {
        const bytes = Uint8Array.from(atob(smallPicture), (character) => character.charCodeAt(0));
        const { surface, pen } = await draw(new Blob([bytes]), 4000, 3000);
        addGrain(pen);
        picture = await surface.convertToBlob({ type: 'image/jpeg', quality: 0.92 });
      },
      handOver: (input) => {
        const files = new DataTransfer();
        files.items.add(new File([picture], 'photo.jpg', { type: 'image/jpeg' }));
        input.files = files.files;
        input.dispatchEvent(new Event('change', { bubbles: true }));
      },
      takeSaving: async () => {
        const [start, end] = await saving;
        // The browser reports long tasks a moment later.
        await new Promise((resolve) => setTimeout(resolve, 100));
        const meanwhile = tasks.filter(
          (task) => task.startTime + task.duration > start && task.startTime < end,
        );
        return { time: end - start, longTasks: meanwhile.length };
      },
      timeBarePlatform: async (width, height, quality) => {
        const start = performance.now();
        const { surface } = await draw(picture, width, height);
        await surface.convertToBlob({ type: 'image/jpeg', quality });
        return performance.now() - start;
      },
    };
  });
}
