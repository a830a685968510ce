import { createContext } from 'react';

/** The drafts of half-filled forms and whether each holds unsaved input, by draft key. */
export type DraftStore = {
  readonly store: Map<string, unknown>;
  readonly dirty: Map<string, boolean>;
};

export const DraftStoreContext = createContext<DraftStore | null>(null);
