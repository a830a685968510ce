import type { GpsFix, PhotoScope } from '../core/contracts/photos.ts';
import type { LeaveGuard } from '../editing/forms/LeaveGuardContext.ts';
import type { PreparedPhoto } from '../offline/offlineTypes.ts';
import type { PhotoSelection, PhotoWork } from './photoRequest.ts';

/** Everything that the user has entered for a photo that isn't saved yet. */
export interface Draft {
  readonly key: string;
  /** The work beside whose button the photo was taken. Absent if the user started in the photo section itself. */
  readonly work?: PhotoWork;
  readonly selection?: PhotoSelection;
  readonly comment?: string;
  /** The subject of the photo by object id, since the user may switch between the objects at a cable's ends. */
  readonly subjects?: Readonly<Record<string, PhotoScope>>;
  /** Null if the position couldn't be measured. Undefined until the user asks for it. */
  readonly position?: GpsFix | 'measuring' | null | undefined;
  readonly wantsCaption?: boolean;
  readonly isSaving?: boolean;
  readonly lastAttempt?: { readonly content: readonly unknown[]; readonly photo: PreparedPhoto };
}

export type PhotoDrafts = ReturnType<typeof createPhotoDrafts>;

/** Whether the draft contains something that the user would lose. */
export function hasPhotoInput(draft: Draft | undefined): boolean {
  return draft?.selection !== undefined || Boolean(draft?.comment?.trim());
}

/**
 * Manages the only draft of a photo section. Replacing a draft with input needs the user's consent: `askBefore` asks
 * for it and then runs the step. A replacement requested during a save waits until the photo has been saved or
 * discarded.
 */
export function createPhotoDrafts(askBefore: LeaveGuard['askBefore']) {
  let draft: Draft | undefined;
  const waiting: (() => void)[] = [];
  const listeners = new Set<() => void>();

  function put(next: Draft | undefined) {
    draft = next;
    for (const listener of listeners) listener();
  }

  function change(key: string, input: Partial<Draft>) {
    if (draft?.key === key) put({ ...draft, ...input });
  }

  /** Runs the waiting steps in order, until one of them creates a draft with input. */
  function goOn() {
    while (!hasPhotoInput(draft) && waiting.length > 0) waiting.shift()?.();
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
      if (draft?.isSaving) waiting.push(step);
      else if (hasPhotoInput(draft)) askBefore(step, true);
      else step();
    },

    /** Changes the draft, unless another one has replaced it. */
    change,

    /** Removes the draft once `store` has stored its photo. Throws the errors of `store`. */
    async save(key: string, store: () => Promise<unknown>) {
      change(key, { isSaving: true });
      try {
        await store();
      } catch (error) {
        change(key, { isSaving: false });
        throw error;
      }
      if (draft?.key === key) put(undefined);
      goOn();
    },

    /** Discards the draft. */
    end() {
      put(undefined);
      goOn();
    },
  };
}
