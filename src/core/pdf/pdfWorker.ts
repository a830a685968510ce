import 'pdfjs-dist/legacy/build/pdf.worker.min.mjs';
import { PICTURE_LEFT_OUT } from './pictureLeftOut.ts';

// What the renderer leaves out of a page, it tells nobody but the console.
console.warn = (text: unknown) => {
  if (/Image exceeded|Unable to decode|ignoring XObject/.test(String(text))) {
    postMessage(PICTURE_LEFT_OUT);
  }
};
