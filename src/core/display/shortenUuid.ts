import { UUID_PATTERN } from './uuidPattern.ts';

const wholeUuid = new RegExp(`^${UUID_PATTERN}$`);

interface ShortenedId {
  /** The text to show. */
  readonly primary: string;
  /** The complete text, for a tooltip or for copying. */
  readonly full: string;
  readonly isShortened: boolean;
}

/** Shortens a text that consists only of a record id. Any other text stays complete. */
export function shortenUuid(value: string | null | undefined, fallback = ''): ShortenedId {
  const full = value?.trim() || fallback;
  if (!wholeUuid.test(full)) return { primary: full, full, isShortened: false };
  return { primary: `${full.slice(0, 8)}…${full.slice(-4)}`, full, isShortened: true };
}
