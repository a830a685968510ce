import { isOneEditApart } from './isOneEditApart.ts';

/** The values that a cell may have: a few words, or colours. */
export interface Vocabulary {
  readonly kind: 'WORD' | 'COLOR';
  readonly known: readonly string[];
}

/** Returns the only known text that a misspelt one can mean. Undefined if none or several are similar. */
export function findMeant(written: string, { kind, known }: Vocabulary): string | undefined {
  if (written === '' || known.includes(written)) return undefined;
  const likely = known.filter((text) => isClose[kind](text.toLowerCase(), written.toLowerCase()));
  return likely.length === 1 ? likely[0] : undefined;
}

const isClose: Readonly<Record<Vocabulary['kind'], (known: string, written: string) => boolean>> = {
  WORD: isOneEditApart,
  COLOR: (known, written) => written.includes(known) || isOneEditApart(known, written),
};
