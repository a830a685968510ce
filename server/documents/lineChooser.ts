import type { TextLine } from '../records/documents.ts';
import { isLabel } from './readObjects.ts';

/** In a whole document: those of one POP are some hundreds, and everything that is told of them stays in memory. */
export const MOST_LABELS = 3000;
const MOST_OTHERS = 5000;

/** Chooses, page after page, what is kept of a document's lines: a map can hold hundreds of thousands that name no object. */
export function lineChooser(): (lines: readonly TextLine[]) => TextLine[] {
  let labels = 0;
  let others = 0;
  return (lines) =>
    lines.filter(({ text }, at) => {
      if (isLabel(text)) labels += 1;
      else others += 1;
      // Without a single line a page would pass for a scanned one.
      return at === 0 || (isLabel(text) ? labels <= MOST_LABELS : others <= MOST_OTHERS);
    });
}
