import type { TextLine } from '../records/documents.ts';
import { isLabel } from './readObjects.ts';

/** Limit per document. The plan of a POP has some hundred labels, and everything read from them stays in memory. */
export const MOST_LABELS = 3000;
const MOST_OTHERS = 5000;

/**
 * Returns a filter for the lines of successive pages that limits how many lines of a document are kept. Maps can
 * contain hundreds of thousands of lines that name no object.
 */
export function lineChooser(): (lines: readonly TextLine[]) => TextLine[] {
  let labels = 0;
  let others = 0;
  return (lines) =>
    lines.filter(({ text }, at) => {
      if (isLabel(text)) labels += 1;
      else others += 1;
      // Keep the first line of each page, since a page without text would be taken for a scanned one.
      return at === 0 || (isLabel(text) ? labels <= MOST_LABELS : others <= MOST_OTHERS);
    });
}
