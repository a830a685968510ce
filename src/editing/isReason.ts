export const SHORTEST_REASON = 3;

/** Whether a decision is explained well enough for the server. */
export function isReason(typed: string): boolean {
  return typed.trim().length >= SHORTEST_REASON;
}
