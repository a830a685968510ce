import { ArrowLeft, ArrowRight } from 'lucide-react';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { AskingNote } from '../../editing/writing/AskingNote.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { canConfirm, type Decisions } from './canConfirm.ts';
import { isClosed, isSettled, stepsOf } from './importSteps.ts';
import type { ImportWizard } from './useImportWizard.ts';

/** Shows the buttons to the previous and the next step, and a note while a request is in flight. */
export function ImportFooter({ wizard }: { readonly wizard: ImportWizard }) {
  const { t } = useTexts();
  const { state, session, goTo } = wizard;
  const { step, running } = state.open;
  // A correction may only be a check, which saves nothing. Other writes show their progress in their step.
  const note = running === 'correct' ? <AskingNote /> : running === 'review' && <SavingNote />;
  if (!session && step === 'upload') return <p className="import-waiting">{note}</p>;
  if (!session || step === 'upload' || step === 'result') return null;
  const steps = stepsOf(session);
  const position = steps.indexOf(step);
  const [before, after] = [steps[position - 1], steps[position + 1]];
  const isBusy = running !== undefined;
  const isHeld = step === 'validation' && !canConfirm(session, state.open);
  return (
    <footer ref={tellHeight} className="import-footer actions">
      {before && (
        <RunButton isRunning={isBusy} onClick={() => goTo(before)}>
          <ArrowLeft size={20} aria-hidden />
          {t('projectImport.nav.back')}
        </RunButton>
      )}
      {after && step !== 'confirm' && !(isHeld && isClosed(session)) && (
        <GatedButton
          className={isSettled(step, session) ? 'primary' : undefined}
          isRunning={isBusy}
          disabledReason={isHeld && <WhatIsLeft session={session} decisions={state.open} />}
          onClick={() => goTo(after)}
        >
          {t('projectImport.nav.next')}
          <ArrowRight size={20} aria-hidden />
        </GatedButton>
      )}
      {note}
    </footer>
  );
}

interface LeftProps {
  readonly session: ImportSession;
  readonly decisions: Decisions;
}

/** Explains what the import still needs before it can be approved. */
function WhatIsLeft({ session, decisions }: LeftProps) {
  const { t } = useTexts();
  if (canConfirm(session, { ...decisions, warningsAcknowledged: true })) {
    return t('projectImport.validation.acknowledgeRequired');
  }
  const review = session.reviewSummary?.counts;
  // Only the review of a PDF lists the groups to accept, so they are named here.
  return review?.redOpen === 0 && review.derivedGroupsPending > 0
    ? t('projectImport.smartReview.statusPendingGroups', { count: review.derivedGroupsPending })
    : t('editing.clearFirst');
}

/** Sets the footer's height as a CSS variable, for elements that stick above the footer. */
function tellHeight(footer: HTMLElement | null) {
  const page = footer?.parentElement;
  if (!page) return;
  const observer = new ResizeObserver(() =>
    page.style.setProperty('--way-on-height', `${footer.offsetHeight}px`),
  );
  observer.observe(footer);
  return () => observer.disconnect();
}
