import type { TextKey } from '../../translations/translate.ts';

export const SHORTEST_REASON = 3;

/** Whether a decision is explained well enough for the server. */
export function isReason(typed: string): boolean {
  return typed.trim().length >= SHORTEST_REASON;
}

/** The text that asks for a reason, or for more of it. */
export function askForReason(typed: string): TextKey | undefined {
  if (isReason(typed)) return undefined;
  return typed.trim() === '' ? 'planning.reasonFirst' : 'planning.reasonShort';
}
