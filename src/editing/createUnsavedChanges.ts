/** Which forms hold unsaved input, by the key that each reports itself under. */
export interface UnsavedChanges {
  readonly report: (key: string, dirty: boolean) => void;
  readonly areThere: () => boolean;
  readonly forget: () => void;
  /** Gives the way to stop listening. */
  readonly subscribe: (listener: () => void) => () => void;
}

export function createUnsavedChanges(): UnsavedChanges {
  const dirtyKeys = new Set<string>();
  const listeners = new Set<() => void>();
  const tell = () => {
    for (const listener of listeners) listener();
  };

  return {
    report(key, dirty) {
      if (dirtyKeys.has(key) === dirty) return;
      if (dirty) dirtyKeys.add(key);
      else dirtyKeys.delete(key);
      tell();
    },
    areThere: () => dirtyKeys.size > 0,
    forget() {
      dirtyKeys.clear();
      tell();
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}
