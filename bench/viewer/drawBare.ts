import { GlobalWorkerOptions, getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';
import workerAddress from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker&url';

declare global {
  interface Window {
    drawBare: typeof drawBare;
  }
}

GlobalWorkerOptions.workerSrc = workerAddress;
window.drawBare = drawBare;

/**
 * Opens a file with the renderer alone and draws its first page in this width. Returns the milliseconds that this
 * took.
 */
async function drawBare(url: string, width: number): Promise<number> {
  const start = performance.now();
  const canvas = document.querySelector('canvas');
  const loading = getDocument({ url, isEvalSupported: false });
  const page = await (await loading.promise).getPage(1);
  const viewport = page.getViewport({ scale: width / page.getViewport({ scale: 1 }).width });
  if (!canvas) throw new Error('No canvas');
  canvas.width = viewport.width;
  canvas.height = viewport.height;
  await page.render({ canvas, viewport }).promise;
  const time = performance.now() - start;
  await loading.destroy();
  return time;
}
