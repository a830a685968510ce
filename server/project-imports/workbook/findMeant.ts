import { isOneEditApart } from './isOneEditApart.ts';

/** What a cell may hold: one of a few words, or a colour. */
export interface Vocabulary {
  readonly kind: 'WORD' | 'COLOR';
  readonly known: readonly string[];
}

/** The one known text that a misspelt one can only mean; nothing when none or several come close. */
export function findMeant(written: string, { kind, known }: Vocabulary): string | undefined {
  if (written === '' || known.includes(written)) return undefined;
  const likely = known.filter((text) => isClose[kind](text.toLowerCase(), written.toLowerCase()));
  return likely.length === 1 ? likely[0] : undefined;
}

const isClose: Readonly<Record<Vocabulary['kind'], (known: string, written: string) => boolean>> = {
  WORD: isOneEditApart,
  COLOR: (known, written) => written.includes(known) || isOneEditApart(known, written),
};
