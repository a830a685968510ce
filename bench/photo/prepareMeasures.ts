import type { Page } from 'playwright';

interface PhotoMeasures {
  /** Makes a picture as large as a camera's out of a small one. */
  readonly takePicture: (smallPicture: string) => Promise<void>;
  /** Hands the picture to the screen as the camera does. */
  readonly handOver: (input: HTMLInputElement) => void;
  /** From the last press until the photo was queued, and how often the page stood still meanwhile. */
  readonly takeSaving: () => Promise<{ readonly time: number; readonly longTasks: number }>;
  /** Decodes the picture and encodes it once. */
  readonly timeBarePlatform: (width: number, height: number, quality: number) => Promise<number>;
}

declare global {
  interface Window {
    photoMeasures: PhotoMeasures;
  }
}

/** Lets a page of the application take its own time. */
export async function prepareMeasures(page: Page): Promise<void> {
  // What the compiler wraps around named functions, and the page doesn't have.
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

    /** Without it a large picture would be easier to decode than any that a camera takes. */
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
        // The browser tells of long tasks a moment later.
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
