import { createContext } from 'react';
import { createUnsavedChanges, type UnsavedChanges } from './createUnsavedChanges.ts';

export interface LeaveGuard {
  readonly unsavedChanges: UnsavedChanges;
  /**
   * Calls `step` immediately, or after the user has agreed to discard input. `holdsInput` is whether the step would
   * discard any; by default, any unsaved input on the page counts. Forms that stay on the page keep their input.
   */
  readonly askBefore: (step: () => void, holdsInput?: boolean) => void;
}

/** Without a guard, `step` is always called immediately. */
export const LeaveGuardContext = createContext<LeaveGuard>({
  unsavedChanges: createUnsavedChanges(),
  askBefore: (step) => step(),
});
