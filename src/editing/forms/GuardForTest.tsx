import { type ReactNode, useState } from 'react';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { createUnsavedChanges } from './createUnsavedChanges.ts';
import { LeaveGuardContext } from './LeaveGuardContext.ts';

/** For tests: knows of unsaved input like `UnsavedChangesGuard`, but never asks. */
export function GuardForTest({ children }: { readonly children: ReactNode }) {
  const [unsavedChanges] = useState(createUnsavedChanges);
  return (
    <DirtyFlagContext value={unsavedChanges.report}>
      <LeaveGuardContext value={{ unsavedChanges, askBefore: (step) => step() }}>
        {children}
      </LeaveGuardContext>
    </DirtyFlagContext>
  );
}
