import type { TextItem } from 'pdfjs-dist/types/src/display/api.js';
import { Refusal } from '../Refusal.ts';
import type { TextLine } from '../records/documents.ts';

const MOST_PAGES = 500;

/** What stands on each page of an uploaded file. Whatever isn't a readable PDF is refused by name. */
export async function readPdf(bytes: Buffer): Promise<TextLine[][]> {
  if (!bytes.subarray(0, 1024).includes('%PDF-')) throw new Refusal(422, 'PDF_SIGNATURE_INVALID');
  // Only an upload needs the library, and it takes a while to load.
  const { getDocument, VerbosityLevel } = await import('pdfjs-dist/legacy/build/pdf.mjs');
  const loading = getDocument({
    data: new Uint8Array(bytes),
    isEvalSupported: false,
    useSystemFonts: false,
    verbosity: VerbosityLevel.ERRORS,
  });
  try {
    const file = await loading.promise;
    if (file.numPages > MOST_PAGES) throw new Refusal(422, 'PDF_TOO_MANY_PAGES');
    const pages: TextLine[][] = [];
    for (let number = 1; number <= file.numPages; number += 1) {
      const page = await file.getPage(number);
      const { items } = await page.getTextContent();
      pages.push(joinLines(items.filter(isText), page.view));
    }
    return pages;
  } catch (error) {
    if (error instanceof Refusal) throw error;
    const isLocked = error instanceof Error && error.name === 'PasswordException';
    throw new Refusal(422, isLocked ? 'PDF_PASSWORD_PROTECTED' : 'PDF_CORRUPT');
  } finally {
    await loading.destroy();
  }
}

function isText(item: object): item is TextItem {
  return 'str' in item;
}

/** Pieces that follow one another on the same height are one line. */
function joinLines(
  items: readonly TextItem[],
  [left = 0, bottom = 0, right = 0, top = 0]: readonly number[],
) {
  const lines: { text: string; from: number; to: number; base: number; height: number }[] = [];
  let isOpen = false;
  for (const { str, transform, width, height, hasEOL } of items) {
    const [from, base]: number[] = transform.slice(4);
    const line = lines.at(-1);
    if (from === undefined || base === undefined) continue;
    if (isOpen && line && Math.abs(line.base - base) < 1) {
      line.text += str;
      line.to = Math.max(line.to, from + width);
    } else lines.push({ text: str, from, to: from + width, base, height });
    isOpen = !hasEOL;
  }
  const share = (value: number) => Math.min(1, Math.max(0, value));
  return lines
    .filter(({ text }) => text.trim() !== '')
    .map(({ text, from, to, base, height }) => {
      const x = share((from - left) / (right - left));
      const y = share((top - base - height) / (top - bottom));
      return {
        text: text.trim(),
        rectangle: {
          x,
          y,
          width: Math.min(1 - x, Math.max(0.001, (to - from) / (right - left))),
          height: Math.min(1 - y, Math.max(0.001, (height * 1.3) / (top - bottom))),
        },
      };
    });
}
