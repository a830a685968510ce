type State = Readonly<Record<string, string | number | boolean | null>>;

/**
 * Whether nobody else has changed a record since a dialog opened: each value is one that the dialog has read, or has
 * itself sent. Versions don't tell: they also rise when the device delivers what its user entered before.
 */
export function isKnownState(current: State, known: readonly State[]): boolean {
  return Object.entries(current).every(([name, value]) => known.some((state) => state[name] === value));
}
