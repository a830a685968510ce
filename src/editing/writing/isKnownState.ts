type State = Readonly<Record<string, string | number | boolean | null>>;

/**
 * Whether nobody else has changed a record since a dialog was opened: each current value is one that the dialog has
 * read or sent. Versions can't show this, since they also increase when the device delivers earlier entries of the
 * same user.
 */
export function isKnownState(current: State, known: readonly State[]): boolean {
  return Object.entries(current).every(([name, value]) => known.some((state) => state[name] === value));
}
