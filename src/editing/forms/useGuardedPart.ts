import { useCallback, useContext, useEffect, useState } from 'react';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { createUnsavedChanges } from './createUnsavedChanges.ts';
import { LeaveGuardContext } from './LeaveGuardContext.ts';

/**
 * Guards a part of the page that a step replaces, such as the rows of a list when the user turns the page.
 * `askBefore` only asks if a form in this part contains unsaved input. The part must be inside a `DirtyFlagContext`
 * with `report` as its value.
 */
export function useGuardedPart() {
  const { askBefore } = useContext(LeaveGuardContext);
  const reportToPage = useContext(DirtyFlagContext);
  const [forms] = useState(createUnsavedChanges);
  const report = useCallback(
    (key: string, isDirty: boolean) => {
      forms.report(key, isDirty);
      reportToPage(key, isDirty);
    },
    [forms, reportToPage],
  );
  useEffect(
    () =>
      forms.onForget((keys) => {
        for (const key of keys) reportToPage(key, false);
      }),
    [forms, reportToPage],
  );
  const askBeforeStep = useCallback(
    (step: () => void) =>
      askBefore(() => {
        // The old rows stay visible until the next ones have loaded, but their input is already discarded.
        forms.forget();
        step();
      }, forms.areThere()),
    [askBefore, forms],
  );
  return { report, askBefore: askBeforeStep, holdsInput: forms.areThere };
}
