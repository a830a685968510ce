import { UUID_PATTERN } from './uuidPattern.ts';

const wholeUuid = new RegExp(`^${UUID_PATTERN}$`);

interface ShortenedId {
  /** What to show. */
  readonly primary: string;
  /** The whole text, for a tooltip or to copy. */
  readonly full: string;
  readonly isShortened: boolean;
}

/** Shows a bare record id by its ends, and any other text as it is. */
export function shortenUuid(value: string | null | undefined, fallback = ''): ShortenedId {
  const full = value?.trim() || fallback;
  if (!wholeUuid.test(full)) return { primary: full, full, isShortened: false };
  return { primary: `${full.slice(0, 8)}…${full.slice(-4)}`, full, isShortened: true };
}
