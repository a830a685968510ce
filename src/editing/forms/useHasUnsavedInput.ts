import { useContext, useSyncExternalStore } from 'react';
import { LeaveGuardContext } from './LeaveGuardContext.ts';

/** Whether the form with this `keptAs` is open and contains unsaved input. */
export function useHasUnsavedInput(keptAs: string): boolean {
  const { unsavedChanges } = useContext(LeaveGuardContext);
  return useSyncExternalStore(unsavedChanges.subscribe, () => unsavedChanges.areIn(keptAs));
}
