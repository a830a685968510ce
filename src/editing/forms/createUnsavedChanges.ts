/** Keeps track of the forms that contain unsaved input. Each form reports itself under a key. */
export interface UnsavedChanges {
  readonly report: (key: string, dirty: boolean) => void;
  readonly areThere: () => boolean;
  /** Whether the form with this key contains unsaved input. */
  readonly areIn: (key: string) => boolean;
  /** Discards all unsaved input, after the user has agreed to this. */
  readonly forget: () => void;
  /** Calls `step`, to which the user has agreed. Only discards the input of forms that this closes. */
  readonly forgetWith: (step: () => void) => void;
  /** Calls the listener with the keys of discarded forms. Returns a function that removes the listener. */
  readonly onForget: (listener: (keys: readonly string[]) => void) => () => void;
  /** Returns a function that removes the listener. */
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
    areIn: (key) => dirtyKeys.has(key),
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
