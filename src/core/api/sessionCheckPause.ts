const SOON_MS = 10_000;
const ALWAYS_MS = 60_000;
/** So often the server is asked again soon: for some five minutes. */
const MOST_SOON = 30;

/**
 * How long to wait before the server is asked again who is signed in. One silence mostly means that one answer got lost;
 * a server that is back shall be used soon, and one that stays away for long costs no battery.
 */
export function sessionCheckPause(silences: number): number {
  if (silences === 1) return 3_000;
  return silences > 0 && silences <= MOST_SOON ? SOON_MS : ALWAYS_MS;
}
