import { useEffect } from 'react';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { StepBar } from '../../core/ui/StepBar.tsx';
import { StepStart } from '../../core/ui/StepStart.tsx';
import { BackLink } from '../../editing/BackLink.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { forgetSourcePdf } from '../pdf/sourcePdf.ts';
import { ImportInputScope } from '../shared/ImportInputScope.tsx';
import { ImportFooter } from './ImportFooter.tsx';
import { ImportPdfDrawer } from './ImportPdfDrawer.tsx';
import { ImportStepScreen } from './ImportStepScreen.tsx';
import { type ImportStep, isClosed, isPdfSession, isStepOpen, stepsOf } from './importSteps.ts';
import { type ImportWizard, useImportWizard } from './useImportWizard.ts';
import './wizard.css';

/** These steps show errors themselves. */
const stepsWithError: readonly ImportStep[] = ['upload', 'smartReview', 'confirm', 'result'];

/** The wizard that creates a project from an uploaded file. */
export function ImportFlow() {
  const { t } = useTexts();
  const wizard = useImportWizard();
  const { state, session, isOnline, goTo } = wizard;
  const { open } = state;
  // Some of the translated names start with a number, which the step bar already shows.
  const nameOf = (step: ImportStep) => t(`projectImport.steps.${step}`).replace(/^\d+\. /, '');
  // biome-ignore lint/correctness/useExhaustiveDependencies: discards the PDF when the user leaves its import
  useEffect(() => forgetSourcePdf, [open.sessionId]);
  const isRead = open.sessionId === undefined || open.content !== undefined;
  return (
    <ImportInputScope sessionId={open.sessionId ?? ''}>
      <section className="import-wizard">
        <header className="import-head">
          <BackLink to="/projects" label="projectImport.backToProjects" />
          <h1>{t('projectImport.title')}</h1>
          <p className="soft">{t('projectImport.subtitle')}</p>
        </header>
        {!isOnline && <p role="alert">{t('projectImport.offlineBanner')}</p>}
        <StepBar
          label={t('projectImport.labels.steps')}
          steps={stepsOf(session)}
          current={open.step}
          nameOf={nameOf}
          isOpen={(step) => open.running === undefined && isStepOpen(step, session, open)}
          onStep={goTo}
        />
        {!isRead && <Reading wizard={wizard} />}
        {isRead && (
          <>
            <StepStart name={nameOf(open.step)} />
            <WayBackToReview wizard={wizard} />
            {session && isClosed(session) && open.step !== 'upload' && open.step !== 'result' && (
              <p className="work-warning">{t('projectImport.closed')}</p>
            )}
            {!stepsWithError.includes(open.step) && (
              <ErrorAlert error={open.error} ownTexts="projectImport.errors" />
            )}
            <ImportStepScreen wizard={wizard} />
            <ImportPdfDrawer wizard={wizard} />
            <ImportFooter wizard={wizard} />
          </>
        )}
      </section>
    </ImportInputScope>
  );
}

/** Offline, nothing is shown here: the notice above already explains why nothing loads. */
function Reading({ wizard }: { readonly wizard: ImportWizard }) {
  const { error } = wizard.state.open;
  if (error !== undefined) {
    return <ErrorState error={error} ownTexts="projectImport.errors" onRetry={wizard.reopen} />;
  }
  return wizard.isOnline ? <LoadingState /> : null;
}

/** The steps that show the whole project are a detour from the review of a PDF, so they link back to it. */
function WayBackToReview({ wizard: { state, session, goTo } }: { readonly wizard: ImportWizard }) {
  const { t } = useTexts();
  const { step } = state.open;
  const isDetour = session && isPdfSession(session) && (step === 'preview' || step === 'spliceMap');
  if (!isDetour) return null;
  return (
    <div className="import-detour">
      <p className="soft">{t('projectImport.smartReview.fullReviewReturnHint')}</p>
      <button type="button" onClick={() => goTo('smartReview')}>
        {t('projectImport.nav.backToSmartReview')}
      </button>
    </div>
  );
}
