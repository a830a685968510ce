import { createContext } from 'react';

/** The drafts of half-filled forms and whether each holds unsaved input, by draft key. */
export interface DraftStore {
  /** Whose they are, also while the sign-in form stands. */
  readonly owner?: string | undefined;
  readonly store: Map<string, unknown>;
  readonly dirty: Map<string, boolean>;
  /** The forms that show a draft right now: each takes a value that was changed from elsewhere. */
  readonly shown: Map<string, (value: unknown) => void>;
}

export const DraftStoreContext = createContext<DraftStore | null>(null);
