import { useContext, useState, useSyncExternalStore } from 'react';
import { LeaveGuardContext } from './LeaveGuardContext.ts';

/**
 * Returns the value, or the previous one while a form contains unsaved input or `isBusy` is set, so that no screen
 * is replaced while the user is working in it. If `place` changes, which contains the screen's address, the new
 * value is returned immediately.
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
