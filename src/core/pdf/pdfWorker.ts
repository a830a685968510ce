import 'pdfjs-dist/legacy/build/pdf.worker.min.mjs';
import { PICTURE_LEFT_OUT } from './pictureLeftOut.ts';

// The renderer reports skipped images only on the console, so these warnings are forwarded to the page.
console.warn = (text: unknown) => {
  if (/Image exceeded|Unable to decode|ignoring XObject/.test(String(text))) {
    postMessage(PICTURE_LEFT_OUT);
  }
};
