import { createContext } from 'react';
import { createUnsavedChanges, type UnsavedChanges } from './createUnsavedChanges.ts';

export interface LeaveGuard {
  readonly unsavedChanges: UnsavedChanges;
  /**
   * Takes the step at once, or after the user has agreed to discard what isn't saved. Forms that the step leaves on the
   * page stay guarded.
   */
  readonly askBefore: (step: () => void) => void;
}

/** Outside the guard nothing is held back. */
export const LeaveGuardContext = createContext<LeaveGuard>({
  unsavedChanges: createUnsavedChanges(),
  askBefore: (step) => step(),
});
