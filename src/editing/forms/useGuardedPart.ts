import { useCallback, useContext, useEffect, useState } from 'react';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { createUnsavedChanges } from './createUnsavedChanges.ts';
import { LeaveGuardContext } from './LeaveGuardContext.ts';

/**
 * For a part of the page that one step takes away, as the next page of a list does with its rows: `askBefore` asks only
 * when a form in that part holds unsaved input. The part stands in a `DirtyFlagContext` with `report`.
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
        // Rows stand until the next ones are there, but what was typed in them is given up already.
        forms.forget();
        step();
      }, forms.areThere()),
    [askBefore, forms],
  );
  return { report, askBefore: askBeforeStep, holdsInput: forms.areThere };
}
