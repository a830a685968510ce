// @ts-check
// Plain JavaScript, since loading the large PDF library through the TypeScript loader would take most of the time.
import { getDocument, VerbosityLevel } from 'pdfjs-dist/legacy/build/pdf.mjs';
// Loaded here together with the library, which would otherwise load it later.
import 'pdfjs-dist/legacy/build/pdf.worker.mjs';
import { register } from 'tsx/esm/api';

/**
 * @typedef {import('./readPdf.ts').PdfRequest} PdfRequest
 * @typedef {import('../records/documents.ts').TextLine} TextLine
 * @typedef {import('../UploadReader.ts').ReaderAnswer<TextLine[]>} PdfAnswer
 */

register();
const laying = Promise.all([import('./layOutText.ts'), import('./lineChooser.ts')]);

process.once('message', async (/** @type {PdfRequest} */ request) => {
  try {
    await readPages(request);
  } catch (error) {
    const isLocked = error instanceof Error && error.name === 'PasswordException';
    answer({ refusal: isLocked ? 'PDF_PASSWORD_PROTECTED' : 'PDF_CORRUPT' });
  }
});

/** @param {PdfAnswer} content */
function answer(content) {
  process.send?.(content);
}

/** @param {PdfRequest} request */
async function readPages({ bytes, mostPages }) {
  const loading = getDocument({
    data: bytes,
    isEvalSupported: false,
    useSystemFonts: false,
    verbosity: VerbosityLevel.ERRORS,
  });
  try {
    const file = await loading.promise;
    if (file.numPages === 0) return answer({ refusal: 'PDF_CORRUPT' });
    if (file.numPages > mostPages) return answer({ refusal: 'PDF_TOO_MANY_PAGES' });
    const [{ layOutText }, { lineChooser }] = await laying;
    const chooseLines = lineChooser();
    for (let number = 1; number <= file.numPages; number += 1) {
      const page = await file.getPage(number);
      const { items } = await page.getTextContent();
      const runs = items.flatMap((item) => ('str' in item ? toRun(item) : []));
      answer({ part: chooseLines(layOutText(runs, page.view)) });
    }
    answer('DONE');
  } finally {
    await loading.destroy();
  }
}

/** @param {import('pdfjs-dist/types/src/display/api.js').TextItem} item */
function toRun({ str, transform, width }) {
  // Fonts without a mapping to Unicode produce control codes in place of letters.
  const text = str.replace(/[\p{C}\uFFFD]/gu, '').normalize();
  return text.trim() === '' ? [] : { text, transform, width };
}
