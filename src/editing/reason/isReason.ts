import type { TextKey } from '../../translations/translate.ts';

export const SHORTEST_REASON = 3;

/** Whether the text is long enough for the server to accept it as a reason. */
export function isReason(typed: string): boolean {
  return typed.trim().length >= SHORTEST_REASON;
}

/** Returns the text that asks for a reason, or for a longer one; undefined if the reason is long enough. */
export function askForReason(typed: string): TextKey | undefined {
  if (isReason(typed)) return undefined;
  return typed.trim() === '' ? 'planning.reasonFirst' : 'planning.reasonShort';
}
