import { createContext } from 'react';
import { createUnsavedChanges, type UnsavedChanges } from './createUnsavedChanges.ts';

export interface LeaveGuard {
  readonly unsavedChanges: UnsavedChanges;
  /**
   * Takes the step at once, or after the user has agreed to discard what it takes away. `holdsInput` tells whether that
   * is unsaved input; without it every form of the page counts. Forms that the step leaves on the page stay guarded.
   */
  readonly askBefore: (step: () => void, holdsInput?: boolean) => void;
}

/** Outside the guard nothing is held back. */
export const LeaveGuardContext = createContext<LeaveGuard>({
  unsavedChanges: createUnsavedChanges(),
  askBefore: (step) => step(),
});
