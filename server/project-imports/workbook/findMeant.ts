import { toPlainId } from './toPlainId.ts';

/** What a cell may hold: ids of other rows, one of a few words, or a colour. */
export interface Vocabulary {
  readonly kind: 'ID' | 'WORD' | 'COLOR';
  readonly known: readonly string[];
}

/** The one known text that a misspelt one can only mean; nothing when none or several come close. */
export function findMeant(written: string, { kind, known }: Vocabulary): string | undefined {
  if (written === '' || known.includes(written)) return undefined;
  const likely = known.filter((text) => isClose[kind](text.toLowerCase(), written.toLowerCase()));
  return likely.length === 1 ? likely[0] : undefined;
}

const isClose: Readonly<Record<Vocabulary['kind'], (known: string, written: string) => boolean>> = {
  // The next id is often just one letter away, so that it has to read the same.
  ID: (known, written) => toPlainId(known) === toPlainId(written),
  WORD: isOneSlip,
  COLOR: (known, written) => written.includes(known) || isOneSlip(known, written),
};

/** Whether one letter was left out, added, mistaken, or swapped with the next. */
function isOneSlip(known: string, written: string): boolean {
  let start = 0;
  while (start < known.length && known[start] === written[start]) start += 1;
  let [end, writtenEnd] = [known.length, written.length];
  while (end > start && writtenEnd > start && known[end - 1] === written[writtenEnd - 1]) {
    end -= 1;
    writtenEnd -= 1;
  }
  const [left, wrong] = [known.slice(start, end), written.slice(start, writtenEnd)];
  return (
    (left.length <= 1 && wrong.length <= 1) || (left.length === 2 && left === [...wrong].reverse().join(''))
  );
}
