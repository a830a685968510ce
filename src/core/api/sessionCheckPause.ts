/**
 * How long to wait before the server is asked again who is signed in. One silence mostly means that one answer got
 * lost, so it is asked again soon; after `silences` in a row every minute, as always.
 */
export function sessionCheckPause(silences: number): number {
  return silences === 1 ? 3_000 : silences === 2 ? 10_000 : 60_000;
}
