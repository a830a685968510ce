import { useContext, useState, useSyncExternalStore } from 'react';
import { LeaveGuardContext } from './LeaveGuardContext.ts';

/**
 * Gives the value, but the former one as long as a form holds unsaved input: for screens that would be swapped
 * under the user's hands. A change of `place` (the address of the screen) takes the new value at once. `isBusy` holds it,
 * too.
 */
export function useHeldWhileDirty<Value>(value: Value, place: string, isBusy = false): Value {
  const { unsavedChanges } = useContext(LeaveGuardContext);
  const isDirty = useSyncExternalStore(unsavedChanges.subscribe, unsavedChanges.areThere);
  const [held, setHeld] = useState({ value, place });

  const isHeld = (isDirty || isBusy) && held.place === place;
  if (isHeld || (Object.is(held.value, value) && held.place === place)) return held.value;
  setHeld({ value, place });
  return value;
}
