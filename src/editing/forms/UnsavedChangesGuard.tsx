import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { flushSync } from 'react-dom';
import { useBlocker } from 'react-router';
import { Modal } from '../../core/ui/Modal.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { isListStep } from '../../core/ui/useListQuery.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useIsSaving } from '../writing/openWrites.ts';
import { createUnsavedChanges } from './createUnsavedChanges.ts';
import { type LeaveGuard, LeaveGuardContext } from './LeaveGuardContext.ts';

/**
 * Asks before the user leaves a form with unsaved input: with a dialog inside the app, or else with the browser's
 * own question.
 */
export function UnsavedChangesGuard({ children }: { readonly children: ReactNode }) {
  const [unsavedChanges] = useState(createUnsavedChanges);
  const [heldStep, setHeldStep] = useState<(() => void) | undefined>();
  const [guard] = useState<LeaveGuard>(() => ({
    unsavedChanges,
    askBefore: (step, holdsInput = unsavedChanges.areThere()) =>
      holdsInput ? setHeldStep(() => step) : step(),
  }));
  // Evaluated when a navigation begins, so that a form that has just been saved doesn't block it.
  const blocker = useBlocker(
    ({ nextLocation, historyAction }) =>
      unsavedChanges.areThere() && (historyAction === 'POP' || !isListStep(nextLocation)),
  );
  useReportedForms(unsavedChanges.report);
  const isUnsaved = useSyncExternalStore(unsavedChanges.subscribe, unsavedChanges.areThere);
  useLeavePrompt(isUnsaved);

  function stay() {
    setHeldStep(undefined);
    blocker.reset?.();
  }

  /** Keeps the drafts, since a save that is still in flight may fail. */
  function leave() {
    setHeldStep(undefined);
    heldStep?.();
    blocker.proceed?.();
  }

  function discard() {
    unsavedChanges.forgetWith(() =>
      flushSync(() => {
        setHeldStep(undefined);
        heldStep?.();
      }),
    );
    if (blocker.state !== 'blocked') return;
    unsavedChanges.forget();
    blocker.proceed();
  }

  return (
    <DirtyFlagContext value={unsavedChanges.report}>
      <LeaveGuardContext value={guard}>
        {children}
        {(heldStep || blocker.state === 'blocked') && (
          <DiscardDialog isUnsaved={isUnsaved} onStay={stay} onLeave={leave} onDiscard={discard} />
        )}
      </LeaveGuardContext>
    </DirtyFlagContext>
  );
}

interface DialogProps {
  readonly isUnsaved: boolean;
  readonly onStay: () => void;
  readonly onLeave: () => void;
  readonly onDiscard: () => void;
}

function DiscardDialog({ isUnsaved, onStay, onLeave, onDiscard }: DialogProps) {
  const { t } = useTexts();
  const isSaving = useIsSaving();
  const [wasSaving] = useState(isSaving);
  // The save may succeed while the dialog is still open.
  const isOnItsWay = isSaving || (wasSaving && !isUnsaved);
  return (
    <Modal
      title={t(isOnItsWay ? 'saving' : 'editing.unsaved')}
      onClose={onStay}
      actions={
        <>
          {isOnItsWay ? (
            <button type="button" onClick={onLeave}>
              {t('editing.leave')}
            </button>
          ) : (
            <button type="button" className="danger" onClick={onDiscard}>
              {t('editing.discard')}
            </button>
          )}
          <button type="button" className="primary" data-autofocus onClick={onStay}>
            {t('editing.stay')}
          </button>
        </>
      }
    >
      <p>{t(isOnItsWay ? 'editing.onItsWay' : 'editing.discardText')}</p>
    </Modal>
  );
}

function useReportedForms(report: (key: string, dirty: boolean) => void) {
  useEffect(() => {
    const hear = ({ detail }: WindowEventMap['nrv:dirty']) => report(detail.key, detail.dirty);
    window.addEventListener('nrv:dirty', hear);
    return () => window.removeEventListener('nrv:dirty', hear);
  }, [report]);
}

function useLeavePrompt(isNeeded: boolean) {
  useEffect(() => {
    if (!isNeeded) return;
    const ask = (event: BeforeUnloadEvent) => {
      event.preventDefault();
      event.returnValue = '';
    };
    window.addEventListener('beforeunload', ask);
    return () => window.removeEventListener('beforeunload', ask);
  }, [isNeeded]);
}
