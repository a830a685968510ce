import type { PhotoSelection, PhotoWork } from './photoRequest.ts';

/** A photo that is being made. */
export interface Draft {
  readonly key: string;
  /** The work beside which it was begun; none when it was begun by the section's own button. */
  readonly work?: PhotoWork;
  readonly selection?: PhotoSelection;
}

export type PhotoDrafts = ReturnType<typeof createPhotoDrafts>;

/**
 * The one photo that a section is making. While it holds a picture, nothing takes its place unasked: `askBefore` takes a
 * step when the user has agreed. What comes while it is being saved waits, and follows when the photo is safe.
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

  /** One step after the other, until one of them has brought a picture. */
  function goOn() {
    while (!isSaving && !draft?.selection && waiting.length > 0) waiting.shift()?.();
  }

  return {
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    get: () => draft,

    /** Puts another draft, or none, in the place of this one. */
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

    /** Ends the draft when `store` has kept its photo; fails as that does. */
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

    /** Gives the draft up. */
    end() {
      put(undefined);
      goOn();
    },

    /** Gives everything up: the vault that it was meant for has closed. */
    drop() {
      waiting = [];
      put(undefined);
    },
  };
}
