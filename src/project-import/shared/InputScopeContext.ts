import { createContext } from 'react';

/** The import whose forms are open. */
export interface InputScope {
  /** What the names of its drafts begin with. */
  readonly prefix: string;
  /** Whether all of it is leaving the screen, and not one of its forms alone. */
  readonly isLeaving: { readonly current: boolean };
}

export const InputScopeContext = createContext<InputScope>({
  prefix: 'import:',
  isLeaving: { current: false },
});
