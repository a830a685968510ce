/** Which forms hold unsaved input, by the key that each reports itself under. */
export interface UnsavedChanges {
  readonly report: (key: string, dirty: boolean) => void;
  readonly areThere: () => boolean;
  /** After the user has agreed to discard it all. */
  readonly forget: () => void;
  /** Takes a step that the user has agreed to: the forms that close with it are discarded, all others stay. */
  readonly forgetWith: (step: () => void) => void;
  /** Hears the keys of what was discarded. Gives the way to stop listening. */
  readonly onForget: (listener: (keys: readonly string[]) => void) => () => void;
  /** Gives the way to stop listening. */
  readonly subscribe: (listener: () => void) => () => void;
}

export function createUnsavedChanges(): UnsavedChanges {
  const dirtyKeys = new Set<string>();
  const listeners = new Set<() => void>();
  const forgetListeners = new Set<(keys: readonly string[]) => void>();
  const tell = () => {
    for (const listener of listeners) listener();
  };
  const tellForgotten = (keys: readonly string[]) => {
    for (const listener of forgetListeners) listener(keys);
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
      const forgotten = [...dirtyKeys];
      dirtyKeys.clear();
      tellForgotten(forgotten);
      tell();
    },
    forgetWith(step) {
      const before = [...dirtyKeys];
      step();
      tellForgotten(before.filter((key) => !dirtyKeys.has(key)));
    },
    onForget(listener) {
      forgetListeners.add(listener);
      return () => forgetListeners.delete(listener);
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}
