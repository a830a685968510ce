import { type ImportAnswer, type ImportSession, isFullSession } from '../../core/contracts/projectImports.ts';
import { canConfirm, type Decisions } from './canConfirm.ts';

export type ImportStep =
  'upload' | 'smartReview' | 'preview' | 'excelErrors' | 'spliceMap' | 'validation' | 'confirm' | 'result';

export const EXCEL_IMPORT_STEPS: readonly ImportStep[] = [
  'upload',
  'preview',
  'excelErrors',
  'spliceMap',
  'validation',
  'confirm',
  'result',
];

export const PDF_IMPORT_STEPS: readonly ImportStep[] = [
  'upload',
  'smartReview',
  'preview',
  'spliceMap',
  'validation',
  'confirm',
  'result',
];

export function isPdfSession({ sourceType }: Pick<ImportSession, 'sourceType'>): boolean {
  return sourceType === 'PDF_RECOGNITION';
}

/** Whether the service refuses all changes, because the project exists or the import was cancelled. */
export function isClosed({ status }: Pick<ImportSession, 'status'>): boolean {
  return status === 'APPLIED' || status === 'CANCELLED';
}

export function stepsOf(session: Pick<ImportSession, 'sourceType'> | undefined): readonly ImportStep[] {
  return session && isPdfSession(session) ? PDF_IMPORT_STEPS : EXCEL_IMPORT_STEPS;
}

/** Whether the user can open the step from the step bar. */
export function isStepOpen(
  step: ImportStep,
  session: ImportSession | undefined,
  decisions: Decisions,
): boolean {
  if (step === 'upload') return true;
  if (!session) return false;
  if (step === 'confirm') return session.status === 'APPROVED' || canConfirm(session, decisions);
  return step !== 'result' || session.status === 'APPLIED' || session.status === 'FAILED';
}

/** Whether nothing is left to do in the step except to continue. */
export function isSettled(step: ImportStep, session: ImportSession): boolean {
  if (isClosed(session)) return true;
  const { summary, sourceMetadata, previewModel } = session;
  const { errorCount, reviewRequiredCount = 0 } = summary.counts;
  switch (step) {
    // The user completes this step by accepting its result.
    case 'smartReview':
      return false;
    case 'excelErrors':
      return errorCount + reviewRequiredCount === 0;
    case 'preview':
      return !(
        sourceMetadata.popAutoCreated &&
        previewModel?.pops.some(({ recognitionStatus }) => recognitionStatus !== 'ADMIN_CONFIRMED')
      );
    default:
      return true;
  }
}

/** Returns the step that opens after an upload. */
export function stepAfterUpload(answer: ImportAnswer): ImportStep {
  if (!isFullSession(answer)) return 'upload';
  return isPdfSession(answer) ? 'smartReview' : 'excelErrors';
}

/** Returns the step in which the user continues an earlier import. */
export function stepToResume(answer: ImportAnswer): ImportStep {
  if (!isFullSession(answer)) return 'upload';
  if (answer.status === 'APPLIED') return 'result';
  if (answer.status === 'APPROVED') return 'confirm';
  if (isPdfSession(answer)) return 'smartReview';
  return answer.sourceMetadata.excelSourceAvailable ? 'excelErrors' : 'preview';
}
