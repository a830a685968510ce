import { createContext } from 'react';

/** The import that the open forms belong to. */
export interface InputScope {
  /** The prefix of all draft keys of the import. */
  readonly prefix: string;
  /**
   * Whether the whole import is leaving the screen, or has left it. Its forms then keep their drafts, unlike a form
   * that is closed.
   */
  readonly isLeaving: { readonly current: boolean };
}

export const InputScopeContext = createContext<InputScope>({
  prefix: 'import:',
  isLeaving: { current: false },
});
