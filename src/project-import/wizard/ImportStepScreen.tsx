import { useNavigate } from 'react-router';
import { useErrorText } from '../../core/ui/useErrorText.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ConfirmStep } from '../finish/ConfirmStep.tsx';
import { ResultStep } from '../finish/ResultStep.tsx';
import { ValidationStep } from '../finish/ValidationStep.tsx';
import type { PdfFocusTarget } from '../pdf/PdfFocusTarget.ts';
import { PreviewStep } from '../preview/PreviewStep.tsx';
import { SmartReviewStep } from '../review/SmartReviewStep.tsx';
import { SpliceMapStep } from '../spliceMap/SpliceMapStep.tsx';
import { UploadStep } from '../upload/UploadStep.tsx';
import { ExcelErrorEditor } from '../workbook/ExcelErrorEditor.tsx';
import { CorrectorContext } from './CorrectorContext.ts';
import { isClosed, isPdfSession } from './importSteps.ts';
import { separateNameOf } from './separateNameOf.ts';
import { UnreadableFileError } from './UnreadableFileError.ts';
import type { ImportWizard } from './useImportWizard.ts';

export function ImportStepScreen({ wizard }: { readonly wizard: ImportWizard }) {
  const { state, session, isOnline, goTo, dispatch } = wizard;
  const { step, running, warningsAcknowledged, separateCopy } = state.open;
  const errorMessage = useErrorMessage(state.open.error);
  if (step === 'upload') return <Upload wizard={wizard} errorMessage={errorMessage} />;
  if (!session) return null;

  const hasPdf = isPdfSession(session) && session.reviewSummary?.hasSourcePdf === true;
  const onShowInPdf = hasPdf ? (target: PdfFocusTarget) => dispatch({ type: 'pdfShown', target }) : undefined;
  const isReviewing = running === 'review';
  const canChange = isOnline && !isClosed(session);
  switch (step) {
    case 'smartReview':
      return (
        <SmartReviewStep
          session={session}
          online={canChange}
          mutating={isReviewing}
          errorMessage={errorMessage}
          onReviewAction={wizard.reviewReading}
          onOpenFullProject={() => goTo('preview')}
          onAcceptResult={() => goTo('validation')}
        />
      );
    case 'preview':
      return (
        <PreviewStep
          session={session}
          online={canChange}
          popReviewBusy={isReviewing}
          onPopReview={wizard.reviewPop}
          onShowInPdf={onShowInPdf}
        />
      );
    case 'excelErrors':
      return session.sourceType === 'EXCEL' ? (
        <CorrectorContext value={wizard.corrector}>
          <ExcelErrorEditor session={session} online={isOnline} onUpdated={wizard.takeCorrected} />
        </CorrectorContext>
      ) : null;
    case 'spliceMap':
      return session.previewModel ? (
        <SpliceMapStep model={session.previewModel} onShowInPdf={onShowInPdf} />
      ) : null;
    case 'validation':
      return (
        <ValidationStep
          session={session}
          diff={session.diff}
          warningsAcknowledged={warningsAcknowledged}
          onAcknowledgeChange={(isAcknowledged) => dispatch({ type: 'warningsAcknowledged', isAcknowledged })}
          allowSeparateProjectCopy={separateCopy.isChosen}
          onAllowSeparateProjectCopyChange={(isChosen) =>
            dispatch({ type: 'copyChanged', separateCopy: { isChosen } })
          }
          separateProjectName={separateCopy.name}
          onSeparateProjectNameChange={(name) => dispatch({ type: 'copyChanged', separateCopy: { name } })}
        />
      );
    case 'confirm':
      return (
        <ConfirmStep
          session={session}
          diff={session.diff}
          warningsAcknowledged={warningsAcknowledged}
          allowSeparateProjectCopy={separateCopy.isChosen}
          separateProjectName={separateCopy.name}
          separateName={separateNameOf(session, state.open)}
          targetPlanStatus={state.targetPlanStatus}
          onTargetPlanStatusChange={(status) => dispatch({ type: 'planStatusChosen', status })}
          online={canChange}
          approving={running === 'approve'}
          applying={running === 'apply'}
          busy={running !== undefined}
          unknownApplyOutcome={state.open.isApplyInDoubt}
          errorMessage={errorMessage}
          onApprove={wizard.approve}
          onApply={wizard.apply}
          onCheckStatus={wizard.checkStatus}
        />
      );
    case 'result':
      return (
        <ResultStep
          session={session}
          separateName={separateNameOf(session, state.open)}
          applyResult={state.open.applyResult}
          errorMessage={errorMessage}
          onStartNew={wizard.startNew}
        />
      );
  }
}

interface UploadProps {
  readonly wizard: ImportWizard;
  readonly errorMessage: string | undefined;
}

function Upload({ wizard, errorMessage }: UploadProps) {
  const navigate = useNavigate();
  const { format, selectedFile, isUploading, open } = wizard.state;
  return (
    <UploadStep
      format={format}
      onFormatChange={wizard.chooseFormat}
      selectedFile={selectedFile}
      onSelectFile={wizard.chooseFile}
      onUpload={wizard.upload}
      onCancelUpload={wizard.cancelUpload}
      uploading={isUploading}
      online={wizard.isOnline}
      errorMessage={errorMessage}
      partialAnalysis={wizard.analysis}
      partialReviewBusy={open.running === 'review'}
      onPartialReview={wizard.reviewConnection}
      onPopReview={wizard.reviewPop}
      onResumeDraft={wizard.resumeDraft}
      onOpenProject={(projectId) => void navigate(`/projects/${projectId}`)}
      onDraftEnded={wizard.closeDraft}
    />
  );
}

function useErrorMessage(error: unknown): string | undefined {
  const { t } = useTexts();
  const wizardErrorText = useErrorText('projectImport.errors');
  if (error === undefined) return undefined;
  return error instanceof UnreadableFileError ? t('projectImport.upload.noFile') : wizardErrorText(error);
}
