import { ArrowLeft, ArrowRight } from 'lucide-react';
import { SavingNote } from '../../editing/SavingNote.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { canConfirm } from './canConfirm.ts';
import { stepsOf } from './importSteps.ts';
import type { ImportWizard } from './useImportWizard.ts';

/** From one step to its neighbours, and a word while nothing can be pressed. */
export function ImportFooter({ wizard }: { readonly wizard: ImportWizard }) {
  const { t } = useTexts();
  const { state, session, goTo } = wizard;
  const { step, running } = state.open;
  // A correction may merely be checked. All else says by itself that it is under way.
  const note = (running === 'review' || running === 'correct') && (
    <SavingNote label={running === 'correct' ? t('loading') : undefined} />
  );
  if (!session && step === 'upload') return <p className="import-waiting">{note}</p>;
  if (!session || step === 'upload' || step === 'result') return null;
  const steps = stepsOf(session);
  const position = steps.indexOf(step);
  const [before, after] = [steps[position - 1], steps[position + 1]];
  const isBusy = running !== undefined;
  const isHeld = step === 'validation' && !canConfirm(session, state.open);
  return (
    <footer className="import-footer actions">
      {before && (
        <button type="button" disabled={isBusy} onClick={() => goTo(before)}>
          <ArrowLeft size={20} aria-hidden />
          {t('projectImport.nav.back')}
        </button>
      )}
      {after && step !== 'confirm' && (
        <button type="button" className="primary" disabled={isBusy || isHeld} onClick={() => goTo(after)}>
          {t('projectImport.nav.next')}
          <ArrowRight size={20} aria-hidden />
        </button>
      )}
      {note}
    </footer>
  );
}
