import { createContext } from 'react';

/** The drafts of unfinished forms, and whether each contains unsaved input. All maps are keyed by draft key. */
export interface DraftStore {
  /** The user and role to which the drafts belong. Kept while the sign-in form is shown. */
  readonly owner?: string | undefined;
  readonly store: Map<string, unknown>;
  readonly dirty: Map<string, boolean>;
  /** For each draft on the screen, the function that passes a value changed elsewhere to its form. */
  readonly shown: Map<string, (value: unknown) => void>;
}

export const DraftStoreContext = createContext<DraftStore | null>(null);
