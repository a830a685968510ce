import type { PhotoSelection, PhotoWork } from './photoRequest.ts';

/** A photo that the user is preparing and hasn't saved yet. */
export interface Draft {
  readonly key: string;
  /** The work beside whose button the photo was taken. Absent if the user started in the photo section itself. */
  readonly work?: PhotoWork;
  readonly selection?: PhotoSelection;
}

export type PhotoDrafts = ReturnType<typeof createPhotoDrafts>;

/**
 * Manages the only draft of a photo section. Replacing a draft that has a picture needs the user's consent:
 * `askBefore` asks for it and then runs the step. A replacement requested during a save waits until the save has
 * ended.
 */
export function createPhotoDrafts(askBefore: (step: () => void) => void) {
  let draft: Draft | undefined;
  let isSaving = false;
  let waiting: (() => void)[] = [];
  const listeners = new Set<() => void>();

  function put(next: Draft | undefined) {
    draft = next;
    for (const listener of listeners) listener();
  }

  /** Runs the waiting steps in order, until one of them creates a draft with a picture. */
  function goOn() {
    while (!isSaving && !draft?.selection && waiting.length > 0) waiting.shift()?.();
  }

  return {
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    get: () => draft,

    /** Replaces the draft, or only removes it if `next` is undefined. */
    replace(next: Draft | undefined, andThen = () => {}) {
      const step = () => {
        put(next);
        andThen();
        goOn();
      };
      if (isSaving) waiting.push(step);
      else if (draft?.selection) askBefore(step);
      else step();
    },

    select(selection: PhotoSelection) {
      if (draft) put({ ...draft, selection });
    },

    /** Removes the draft once `store` has stored its photo. Throws the errors of `store`. */
    async save(store: () => Promise<unknown>) {
      const saved = draft;
      isSaving = true;
      try {
        await store();
        isSaving = false;
        if (draft?.key === saved?.key) put(undefined);
        goOn();
      } catch (error) {
        isSaving = false;
        const next = waiting.shift();
        if (next) askBefore(next);
        throw error;
      }
    },

    /** Discards the draft. */
    end() {
      put(undefined);
      goOn();
    },

    /** Discards the draft and all waiting steps, because the vault that they were meant for has closed. */
    drop() {
      waiting = [];
      put(undefined);
    },
  };
}
