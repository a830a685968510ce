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

/** From one step to its neighbours, and a word while nothing can be pressed. */
export function ImportFooter({ wizard }: { readonly wizard: ImportWizard }) {
  const { t } = useTexts();
  const { state, session, goTo } = wizard;
  const { step, running } = state.open;
  // A correction may merely be checked. All else says by itself that it is under way.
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

/** What an import still needs before it can be approved. */
function WhatIsLeft({ session, decisions }: LeftProps) {
  const { t } = useTexts();
  if (canConfirm(session, { ...decisions, warningsAcknowledged: true })) {
    return t('projectImport.validation.acknowledgeRequired');
  }
  const review = session.reviewSummary?.counts;
  // The review of a plan asks for them, and no list of this step names them.
  return review?.redOpen === 0 && review.derivedGroupsPending > 0
    ? t('projectImport.smartReview.statusPendingGroups', { count: review.derivedGroupsPending })
    : t('editing.clearFirst');
}

/** What sticks above it has to know how high it is. */
function tellHeight(footer: HTMLElement | null) {
  const page = footer?.parentElement;
  if (!page) return;
  const observer = new ResizeObserver(() =>
    page.style.setProperty('--way-on-height', `${footer.offsetHeight}px`),
  );
  observer.observe(footer);
  return () => observer.disconnect();
}
